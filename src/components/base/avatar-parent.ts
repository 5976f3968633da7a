import { createParentLink } from '../parent-link'

interface AvatarLayout {
  isShown: boolean
  style: { zIndex: number; marginLeft?: string }
}

export interface Avatar {
  /** Whether the avatar is shown even if the group's limit is reached. */
  isFixed: boolean
}

export const avatarParent = createParentLink<{ layoutOf: (avatar: Avatar) => AvatarLayout }, Avatar>('avatarParent')
