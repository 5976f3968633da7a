import { isReactive, watch } from 'vue'
import { onHide, onUnload, usePage } from '@/kit/pages'
import { keepForNextLogin, isInterrupted } from '@/router/ended-login'
import { minCache, type CacheEntries } from '@/utils/min-cache'
import { isBeingSaved, sendInTurn } from '@/utils/send-in-turn'
import { currentUser, forSameUser, isSameUser } from '@/utils/sender'

type Fields = Record<string, any>

export interface FormDraftOptions<Form> {
  /**
   * Whether the form edits a record. If the member leaves it while a request runs, its changes stay stored until the
   * response. A form that is opened again meanwhile then shows what the member has entered last, and sends it after
   * that response.
   */
  isEdit?: boolean
  /**
   * Name under which the form is stored. If missing: the page's address, without the parameters that differ between ways
   * to the same form.
   */
  name?: string
  /** Whether the form's initial values have arrived. Stored changes are restored only then. Default: at once. */
  isReady?: () => unknown
  /**
   * Fields that are never stored, such as a card's number or picture. A changed secret is empty when the form is
   * restored, since the old value doesn't belong to the new entries.
   */
  secrets?: (keyof Form & string)[]
  /**
   * Fields that belong together, such as a street and its town. If the member has changed one of them, all of them are
   * stored.
   */
  together?: (keyof Form & string)[]
}

/** Whether the value is a reactive object with fields of its own. Such fields are compared and restored one by one. */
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

/**
 * Copies the values into the form, or only those of `fields`. Fields that the form no longer has are left out, such as
 * goods that were returned meanwhile.
 */
function put(form: Fields, values: Fields, fields = values) {
  for (const field of Object.keys(fields))
    if (isGroup(form[field])) put(form[field], values[field], fields[field])
    else if (field in form) form[field] = values[field]
}

/**
 * Restores a form after the phone has closed the app. Phones with little memory do so while another app is open, often
 * the camera that takes a picture for the form.
 * Whenever the page hides, the fields that the member has changed are stored. When the same member opens the page
 * again, they replace the server's values. They are deleted once the form is sent or left.
 */
export function useFormDraft<Form extends object>(
  form: Form,
  {
    isEdit,
    name = usePage()!.route.value.fullPath.replace(/[?&](save|makerStatus|makerNum|scene)=[^&]*/g, ''),
    isReady = () => true,
    secrets = [],
    together = [],
  }: FormDraftOptions<Form> = {},
) {
  const page = usePage()!
  let by = currentUser()
  let begun = copy(form)
  const changes = () => changesOf(form, begun, together)
  const textOf = (fields: Fields) =>
    JSON.stringify(fields, (field, value) => (secrets.some((secret) => secret === field) ? '' : value))
  const saved = minCache.get('keptForms')?.[name]
  const before: Fields = saved?.changes && isSameUser(saved.by, by) ? JSON.parse(saved.changes) : {}
  let isOpen = false
  let isSending = false
  /**
   * The changes when the page was left. If the request is refused after that, they are stored again. By then, `form`
   * may have lost choices that are kept in a store, such as a post's topics.
   */
  let givenUp = ''

  function lay(own: Fields) {
    begun = copy(form)
    put(form, own)
    isOpen = true
    page.isFilled.value ||= isChanged()
  }
  const isChanged = () => isOpen && Object.keys(changes()).length > 0

  function saveChangesText(text = '{}') {
    function change(forms: CacheEntries['keptForms'] = {}) {
      const { [name]: stored, ...others } = forms
      // After this form was left, a form that was opened later may have stored its own changes. They stay.
      if (givenUp && stored && stored.changes !== givenUp) return forms
      return text === '{}' ? others : { ...others, [name]: { by, changes: text } }
    }
    // The server has ended the login, which has cleared the cache. The changes are stored after the next login.
    if (isInterrupted()) keepForNextLogin('keptForms', change)
    else minCache.set('keptForms', change(minCache.get('keptForms')))
  }
  function saveDraft() {
    const now = isInterrupted() ? by : currentUser()
    if (page.isLeft && !isSameUser(by, now)) return
    by = now
    saveChangesText(givenUp || textOf(changes()))
  }
  /**
   * Deletes the stored changes when the member leaves the form. While a record is being saved, the changes in that
   * request stay stored instead, whether this form or an earlier one has sent them. Runs only once, since a later
   * refusal stores the changes again.
   */
  function forget() {
    if (!isOpen || givenUp) return
    const text = textOf(changes())
    saveChangesText(isEdit && isBeingSaved(name) ? (isSending ? text : JSON.stringify(before)) : undefined)
    givenUp = text
  }

  watch(
    () => !!isReady(),
    (ready) => ready && !isOpen && lay(before),
    { immediate: true },
  )
  onHide(() => isOpen && (page.isLeft ? forget() : saveDraft()))
  onUnload(forget)

  return {
    isChanged,
    /** Fills in values from the server by `fill`. Fields that the member has changed keep the member's values. */
    fillUnchangedFields(fill: () => void) {
      const own = isOpen ? changes() : { ...before, ...changes() }
      put(form, begun, own) // or a member's change would count as the server's value if `fill` leaves the field out
      fill()
      lay(own)
    },
    async send<Answer>(act: () => Promise<Answer>): Promise<Answer> {
      const sent = copy(form)
      isSending = true
      try {
        const response = await (isEdit ? sendInTurn(name, forSameUser(act)) : act())
        begun = sent
        if (!page.isLeft) saveDraft() // changes that were made during the request still have to be sent
        else if (isEdit) saveChangesText()
        return response
      } catch (error) {
        if (page.isLeft) saveDraft() // the member finds the changes when opening the form again
        throw error
      } finally {
        isSending = false
      }
    },
  }
}
