import { watch } from 'vue'
import { onAppLink, type LaunchOptions } from '@/kit/launch'
import { router, type PageName } from '@/kit/pages'
import { shareJump } from '@/router/share-codes'
import { outcomeIn, reopenCashier } from '@/shop/payment/open-payment'
import { newestOnly } from '@/utils/newest-only'

/** The splash closes every page when it ends. */
const splashIsOver = () =>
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

const beginLink = newestOnly()

/** Where our web pages lead to, by the page's name. Links come from anybody, so that no other page opens by its name. */
const linked: PageName[] = ['Hermes', 'CouponCenter']

/** An Android phone that has ended the app tells the link of its first start again, before the one that was tapped. */
async function openLink(link: LaunchOptions) {
  const isNewest = beginLink()
  await splashIsOver()
  if (!isNewest()) return
  const { shareCode, name, hermesId, code } = link.query
  const page = linked.find((page) => page === name)
  if (shareCode) await shareJump(link, isNewest)
  else if (page) await router.push({ name: page, params: { hermesId } })
  else reopenCashier(code ?? outcomeIn(link.path))
  if (isNewest()) sessionStorage.link = ''
}

export const followLinks = (search: string) => onAppLink(openLink, search)
