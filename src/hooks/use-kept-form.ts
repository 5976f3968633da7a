import { isReactive, watch } from 'vue'
import { onHide, onUnload, usePage } from '@/kit/pages'
import { holdUp, isInterrupted } from '@/router/ended-login'
import { minCache, type CacheEntries } from '@/utils/min-cache'
import { currentSender, isSameSender } from '@/utils/sender'

type Fields = Record<string, any>

export interface KeptForm<Form> {
  /** Whether the values that the form begins with have arrived. */
  isReady?: () => unknown
  /** Fields that are never stored, such as a card's number. A changed secret comes back empty. */
  secrets?: (keyof Form & string)[]
  /** Fields that belong together, such as a street and its town. If one of them is changed, all of them are stored. */
  together?: (keyof Form & string)[]
}

/** What holds fields by itself is compared and filled field by field. */
const isGroup = (value: unknown): value is Fields => isReactive(value) && !Array.isArray(value)
const copy = (form: object): Fields => JSON.parse(JSON.stringify(form))

function changesOf(form: Fields, begun: Fields = {}, together: string[] = []): Fields {
  const changes: Fields = {}
  for (const [field, value] of Object.entries(form)) {
    const change = isGroup(value) ? changesOf(value, begun[field]) : value
    const isNew = isGroup(value) ? Object.keys(change).length : JSON.stringify(value) !== JSON.stringify(begun[field])
    if (isNew) changes[field] = change
  }
  if (together.some((field) => field in changes)) for (const field of together) changes[field] = form[field]
  return changes
}

/** A field that is there no more, such as goods that were returned meanwhile, is left out. */
function put(form: Fields, values: Fields, fields = values) {
  for (const field of Object.keys(fields))
    if (isGroup(form[field])) put(form[field], values[field], fields[field])
    else if (field in form) form[field] = values[field]
}

/**
 * A phone that is short of memory ends the app behind another one, most often while its camera takes the picture for a form.
 * What the member has changed is noted whenever the page hides, and comes back with the page, for the same member alone,
 * until the form is sent or given up. All else is as new as the server tells it.
 */
export function useKeptForm<Form extends object>(
  form: Form,
  { isReady = () => true, secrets = [], together = [] }: KeptForm<Form> = {},
) {
  const page = usePage()!
  /** One form, whichever way leads to it. */
  const name = page.route.value.fullPath.replace(/[?&](save|makerStatus)=\w*/, '')
  let by = currentSender()
  let begun = copy(form)
  const changes = () => changesOf(form, begun, together)
  const textOf = (fields: Fields) =>
    JSON.stringify(fields, (field, value) => (secrets.some((secret) => secret === field) ? '' : value))
  const kept = minCache.get('keptForms')?.[name]
  const before: Fields = kept?.changes && isSameSender(kept.by, by) ? JSON.parse(kept.changes) : {}
  let isOpen = false
  /** What was changed when the page was left: what it has chosen in the stores goes with it. */
  let givenUp = ''

  function lay(own: Fields) {
    begun = copy(form)
    put(form, own)
    isOpen = true
    page.isFilled.value ||= isChanged()
  }
  const isChanged = () => isOpen && Object.keys(changes()).length > 0

  function note(text = '{}') {
    function change(forms: CacheEntries['keptForms'] = {}) {
      const { [name]: _, ...others } = forms
      return text === '{}' ? others : { ...others, [name]: { by, changes: text } }
    }
    // An ended login has taken the cache along.
    if (isInterrupted()) holdUp('keptForms', change)
    else minCache.set('keptForms', change(minCache.get('keptForms')))
  }
  function keep() {
    const now = isInterrupted() ? by : currentSender()
    if (page.isLeft && !isSameSender(by, now)) return
    by = now
    note(givenUp || textOf(changes()))
  }
  /** Once: what is refused after that is kept again. */
  function forget() {
    if (!isOpen || givenUp) return
    givenUp = textOf(changes())
    note()
  }

  watch(
    () => !!isReady(),
    (ready) => ready && !isOpen && lay(before),
    { immediate: true },
  )
  onHide(() => isOpen && (page.isLeft ? forget() : keep()))
  onUnload(forget)

  return {
    isChanged,
    /** Fills in what the server tells, beneath what the member has changed. */
    take(fill: () => void) {
      const own = isOpen ? changes() : { ...before, ...changes() }
      put(form, begun, own) // or it would pass for the server's where that tells nothing
      fill()
      lay(own)
    },
    async send<Answer>(act: () => Promise<Answer>): Promise<Answer> {
      const sent = copy(form)
      try {
        const answer = await act()
        begun = sent
        if (!page.isLeft) keep() // what was chosen meanwhile is still to be sent
        return answer
      } catch (error) {
        if (page.isLeft) keep() // who has left it on its way finds it when they come again
        throw error
      }
    },
  }
}
