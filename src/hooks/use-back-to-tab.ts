import { onBackPress, type PageName, router as pageStack, useRouter } from '@/kit/pages'

/** Back leads from this page to a tab page, whatever lies between them. */
export function useBackToTab(name: PageName): void {
  const router = useRouter()
  onBackPress(() => {
    if (pageStack.pages.at(-2)?.record.name === name) return
    void router.pushTab(name)
    return false
  })
}
