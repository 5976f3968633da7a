import { createFamily } from '../family'

interface AvatarPlace {
  isShown: boolean
  style: { zIndex: number; marginLeft?: string }
}

export interface Avatar {
  /** Whether the avatar is shown even if the group's limit is reached. */
  isFixed: boolean
}

export const avatarFamily = createFamily<{ placeOf: (avatar: Avatar) => AvatarPlace }, Avatar>('avatarParent')
