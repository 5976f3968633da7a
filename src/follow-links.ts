import { watch } from 'vue'
import { onAppLink, type LaunchOptions } from '@/kit/launch'
import { router } from '@/kit/pages'
import { shareJump } from '@/router/share-codes'
import { reopenCashier } from '@/shop/payment/open-payment'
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

/** An Android phone that has ended the app tells the link of its first start again, before the one that was tapped. */
async function openLink(link: LaunchOptions) {
  const isNewest = beginLink()
  await splashIsOver()
  if (!isNewest()) return
  if (link.query.shareCode) await shareJump(link, isNewest)
  else reopenCashier()
}

export const followLinks = (search: string) => onAppLink(openLink, search)
