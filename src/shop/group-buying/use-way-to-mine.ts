import { useReturn } from '@/hooks'
import { onBackPress, router as pageStack } from '@/kit/pages'

/** Back leads from this page to the member's own one of group buying. */
export function useWayToGroupMine() {
  const returnTo = useReturn()
  onBackPress(() => {
    if (pageStack.pages.at(-2)?.record.name === 'CommunityGrouponMine') return
    returnTo('CommunityGrouponMine')
    return false
  })
}
