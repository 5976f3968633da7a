import { nextTick, onMounted } from 'vue'
import { onOutdated, onShow, usePage } from '@/kit/pages'

/**
 * Times at which a list or record loads by itself:
 * - atShow: each time that the page is shown, and whenever its data may be out of date, such as after the server has
 *   refused an action. Changes made on another page or phone then appear.
 * - once: when the component is created. For data that a form starts from, and for data that rarely change.
 * - later: never. The component makes the first request.
 */
export type AskWhen = 'atShow' | 'once' | 'later'

/** Calls `ask`, which loads a list or record, at the times that `when` names. */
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
  // A component that is mounted later, such as a popup, has missed the page's `show` event.
  onMounted(async () => {
    await nextTick()
    if (!isAsked && page.isTop.value) askNow()
  })
}
