import { nextTick, onMounted } from 'vue'
import { onOutdated, onShow, usePage } from '@/kit/pages'

/**
 * - atShow: each time that the page shows, and when the server refuses what was done on it. What another page or another
 *   phone has changed comes quietly, and the shopper's place stays
 * - once: for what a form is filled from, or what is the same for weeks
 * - later: when it is told to
 */
export type AskWhen = 'atShow' | 'once' | 'later'

/** When a list or a record asks the server. */
export function askWhen(when: AskWhen, ask: () => unknown): void {
  const page = usePage()
  if (when === 'later') return
  if (when === 'once' || !page) return void ask()

  let isAsked = false
  const askNow = () => {
    isAsked = true
    void ask()
  }
  onShow(askNow)
  onOutdated(askNow)
  // Whatever is drawn later, such as a popup, has missed that its page shows.
  onMounted(async () => {
    await nextTick()
    if (!isAsked && page.isTop.value) askNow()
  })
}
