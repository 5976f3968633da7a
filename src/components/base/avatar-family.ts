import { createFamily } from '../family'

interface AvatarPlace {
  isShown: boolean
  style: { zIndex: number; marginLeft?: string }
}

export interface Avatar {
  /** Shown whatever the group's limit. */
  isFixed: boolean
}

export const avatarFamily = createFamily<{ placeOf: (avatar: Avatar) => AvatarPlace }, Avatar>('avatarParent')
