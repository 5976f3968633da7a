import { nextTick, onMounted } from 'vue'
import { onOutdated, onShow, usePage } from '@/kit/pages'

/**
 * Times at which a list or record loads by itself:
 * - atShow: each time that the page is shown, and whenever its data may be out of date, such as after the server has
 *   refused an action. Changes made on another page or phone then appear.
 * - once: when the component is created. For data that a form starts from, and for data that rarely change.
 * - later: never. The component makes the first request.
 */
export type LoadWhen = 'atShow' | 'once' | 'later'

/** Calls `load`, which loads a list or record, at the times that `when` names. */
export function loadWhen(when: LoadWhen, load: () => unknown): void {
  const page = usePage()
  if (when === 'later') return
  if (when === 'once' || !page) return void load()

  let hasLoaded = false
  const loadNow = () => {
    hasLoaded = true
    void load()
  }
  onShow(loadNow)
  onOutdated(loadNow)
  // Loads the data of a component that is mounted later, such as a popup, since it has missed the page's `show` event.
  onMounted(async () => {
    await nextTick()
    if (!hasLoaded && page.isTop.value) loadNow()
  })
}
