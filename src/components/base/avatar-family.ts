import { createFamily } from '../family'

interface AvatarLayout {
  isShown: boolean
  style: { zIndex: number; marginLeft?: string }
}

export interface Avatar {
  /** Whether the avatar is shown even if the group's limit is reached. */
  isFixed: boolean
}

export const avatarFamily = createFamily<{ layoutOf: (avatar: Avatar) => AvatarLayout }, Avatar>('avatarParent')
