import { isReactive, watch } from 'vue'
import { onHide, onUnload, usePage } from '@/kit/pages'
import { holdUp, isInterrupted } from '@/router/ended-login'
import { minCache } from '@/utils/min-cache'
import { currentSender, isSameSender } from '@/utils/sender'

/** Never written down: secrets, the numbers of cards, and the pictures that show them. */
const isSecret = (field: string) =>
  /password|captcha|(card|certificate)(No|\w*Url)|(bank|account)No$|remitterNumber|payUrl/i.test(field)
const textOf = (form: object) => JSON.stringify(form, (field, value) => (isSecret(field) ? undefined : value))

/** What the page holds by itself is filled, not replaced. */
function fill(form: Record<string, any>, kept: object) {
  for (const [field, value] of Object.entries(kept)) {
    const held = form[field]
    if (isReactive(held) && !Array.isArray(held)) fill(held, value)
    else form[field] = value
  }
}

/**
 * A phone that is short of memory ends the app behind another one, most often while its camera takes the picture for a form.
 * What was entered is noted whenever the page hides, and comes back with the page, for the same member alone, until the form
 * is sent or given up. `isReady`: what the form begins with is here. Answers with the function that sends it.
 */
export function useKeptForm(form: object, isReady: () => unknown = () => true, isChanged?: () => boolean) {
  const page = usePage()!
  const name = page.route.value.fullPath
  let by = currentSender()
  let isOpen = false
  let untouched: string

  function note(text?: string) {
    const { [name]: before, ...others } = minCache.get('keptForms') ?? {}
    if (!text && !before) return
    const forms = text ? { ...others, [name]: { by, text } } : others
    // An ended login has taken the cache along.
    if (isInterrupted()) holdUp('keptForms', forms)
    else minCache.set('keptForms', forms)
  }
  function keep() {
    const now = currentSender()
    if (page.isLeft && !isSameSender(by, now)) return
    if (!isInterrupted()) by = now
    const text = textOf(form)
    note((isChanged?.() ?? text !== untouched) ? text : '')
  }
  /** Once: what is refused after that is kept again. */
  function forget() {
    if (isOpen) note()
    isOpen = false
  }

  watch(
    () => !!isReady(),
    (ready) => {
      if (!ready || isOpen) return
      isOpen = true
      untouched = textOf(form)
      const kept = minCache.get('keptForms')?.[name]
      if (!kept || !isSameSender(kept.by, by)) return
      fill(form, JSON.parse(kept.text))
      page.isFilled.value = true
    },
    { immediate: true },
  )
  onHide(() => isOpen && (page.isLeft ? forget() : keep()))
  onUnload(forget)

  return async function sendForm<Answer>(send: () => Promise<Answer>): Promise<Answer> {
    try {
      const answer = await send()
      forget()
      return answer
    } catch (error) {
      if (page.isLeft) keep() // who has left it on its way finds it when they come again
      throw error
    }
  }
}
