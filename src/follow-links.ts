import { watch } from 'vue'
import { onAppLink, type LaunchOptions } from '@/kit/app-links'
import { router, type PageName } from '@/kit/pages'
import { shareJump } from '@/router/share-codes'
import { paymentResultIn, reopenCashierIfClosed } from '@/shop/payment/unfinished-payment'
import { newestOnly } from '@/utils/newest-only'

/** Waits until the splash page has ended, since its end closes every other page. */
const waitForSplashEnd = () =>
  new Promise<void>((resolve) => {
    const stop = watch(
      () => router.currentRoute.name,
      (name) => {
        if (!name || name === 'Preload') return
        queueMicrotask(() => stop())
        resolve()
      },
      { immediate: true },
    )
  })

const beginOpeningLink = newestOnly()

/**
 * Pages that links may open by their names. The retailer's web pages contain such links. Anybody can write a link, so
 * all other names are ignored. `Hermes` shows the goods of a promotion, whose id is `hermesId`.
 */
const linkablePages: PageName[] = ['Hermes', 'CouponCenter']

/**
 * Opens the page that a link leads to. If Android has closed the app, the next start may first report the link of the
 * earlier start again, so only the newest link counts.
 */
async function openLink(link: LaunchOptions) {
  const isNewest = beginOpeningLink()
  await waitForSplashEnd()
  if (!isNewest()) return
  const { shareCode, name, hermesId, code } = link.query
  const page = linkablePages.find((page) => page === name)
  if (shareCode) await shareJump(link, isNewest)
  else if (page) await router.push({ name: page, params: { hermesId } })
  else reopenCashierIfClosed(code ?? paymentResultIn(link.path))
  if (isNewest()) sessionStorage.link = ''
}

export const followLinks = (search: string) => onAppLink(openLink, search)
