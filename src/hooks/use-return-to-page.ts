import { router as pageStack, useRouter, type Destination, type PageName } from '@/kit/pages'

/**
 * Returns a function that goes back to a page if it is open beneath this one. Otherwise the page opens in place of this
 * one, so that "back" never leads in circles. A page that is open already keeps its own parameters.
 *
 *   const returnTo = useReturnToPage()
 *   returnTo('CommunityGrouponList')
 */
export function useReturnToPage() {
  const router = useRouter()
  return <Name extends PageName>(target: Destination<Name>) => {
    const name = typeof target === 'string' ? target : target.name
    const { pages } = pageStack
    const index = pages.findLastIndex(({ record }, pageIndex) => pageIndex < pages.length - 1 && record.name === name)
    if (index < 0) void router.replace(target)
    else router.back(pages.length - 1 - index)
  }
}
