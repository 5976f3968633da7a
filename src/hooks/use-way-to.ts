import { router as pageStack, useRouter, type PageName, type Query } from '@/kit/pages'

/** Leads on from a page that is done: back to the other, if the shopper came from there, else it takes the page's place. */
export function useWayTo() {
  const router = useRouter()
  return (name: PageName, params?: Query) => {
    const above = pageStack.pages.toReversed().findIndex(({ record }) => record.name === name)
    if (above > 0) router.back(above)
    else void router.replace({ name, params })
  }
}
