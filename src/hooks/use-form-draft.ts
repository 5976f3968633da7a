import { isReactive, watch } from 'vue'
import { onHide, onUnload, usePage } from '@/kit/pages'
import { keepForNextLogin, awaitsNewLogin } from '@/router/expired-login'
import { minCache, type CacheEntries } from '@/utils/min-cache'
import { currentUser, isSameUser } from '@/utils/current-user'

type Fields = Record<string, any>

export interface FormDraftOptions<Form> {
  /** Name under which the form is stored, for pages with more than one URL for the same form. Default: the page's URL. */
  name?: string
  /**
   * Whether the form's initial values have arrived, so that stored changes can be restored. If missing, they are
   * restored at once.
   */
  isReady?: () => unknown
  /**
   * Fields that are never stored, such as a card's number or picture. If the member has changed such a field, it is
   * empty when the form is restored, since the server's old value doesn't belong to the new entries.
   */
  secrets?: (keyof Form & string)[]
  /**
   * Fields that belong together, such as a street and its town. If the member has changed one of them, all of them are
   * stored.
   */
  together?: (keyof Form & string)[]
  /** Whether the form edits a record that is already saved, so that its next request replaces the one before. */
  isEdit?: boolean
}

/**
 * Latest request of each form that edits a record, by the name of the form. If the request fails, the result has the
 * old values of the fields that it should have changed. Otherwise, the result is empty.
 */
const latestRequests = new Map<string, Promise<Fields>>()

/** Whether the value is a reactive object with fields of its own. Such fields are compared and restored one by one. */
const isNestedObject = (value: unknown): value is Fields => isReactive(value) && !Array.isArray(value)
const copyOf = (form: object): Fields => JSON.parse(JSON.stringify(form))

function changedFieldsOf(form: Fields, initial: Fields = {}, together: string[] = []): Fields {
  const changes: Fields = {}
  for (const [field, value] of Object.entries(form)) {
    const change = isNestedObject(value) ? changedFieldsOf(value, initial[field]) : value
    const isNew = isNestedObject(value)
      ? Object.keys(change).length
      : JSON.stringify(value) !== JSON.stringify(initial[field])
    if (isNew) changes[field] = change
  }
  if (together.some((field) => field in changes)) for (const field of together) changes[field] = form[field]
  return changes
}

/**
 * Copies `values` into the form, or only the values of the fields that `fields` has. Fields that the form no longer has
 * are left out, such as goods that were returned meanwhile.
 */
function copyInto(form: Fields, values: Fields, fields = values) {
  for (const field of Object.keys(fields))
    if (isNestedObject(form[field])) copyInto(form[field], values[field], fields[field])
    else if (field in form) form[field] = values[field]
}

/**
 * Restores a form after the phone has closed the app. Phones with little memory do so while another app is open, often
 * the camera that takes a picture for the form. Whenever the page is hidden, the fields that the member has changed are
 * stored on the phone. When the same member opens the page again, these changes replace the server's values. The stored
 * changes are deleted once the form is sent or left.
 */
export function useFormDraft<Form extends object>(
  form: Form,
  {
    name = usePage()!.route.value.fullPath,
    isReady = () => true,
    secrets = [],
    together = [],
    isEdit,
  }: FormDraftOptions<Form> = {},
) {
  const page = usePage()!
  let user = currentUser()
  let initial = copyOf(form)
  const currentChanges = () => changedFieldsOf(form, initial, together)
  const changesText = (fields: Fields) =>
    JSON.stringify(fields, (field, value) => (secrets.some((secret) => secret === field) ? '' : value))
  /** Reads the stored changes only when the form opens, since an earlier request may fail while its record loads. */
  function savedChanges(): Fields {
    const saved = minCache.get('keptForms')?.[name]
    return saved?.changes && isSameUser(saved.by, user) ? JSON.parse(saved.changes) : {}
  }
  let isOpen = false
  /**
   * The member's changes at the moment when the page was left. If the server refuses the request after that, these
   * changes are stored again, since `form` may have lost choices that are kept in a store, such as a post's topics.
   */
  let changesWhenLeft = ''

  function applyChanges(ownChanges: Fields) {
    initial = copyOf(form)
    copyInto(form, ownChanges)
    isOpen = true
    page.hasUnsavedInput.value ||= hasChanges()
  }
  const hasChanges = () => isOpen && Object.keys(currentChanges()).length > 0

  function saveChangesText(text = '{}') {
    function withOwnChanges(forms: CacheEntries['keptForms'] = {}) {
      const { [name]: stored, ...others } = forms
      // The member may have left this form, opened it again and changed it. Those later changes stay.
      if (changesWhenLeft && stored && stored.changes !== changesWhenLeft) return forms
      return text === '{}' ? others : { ...others, [name]: { by: user, changes: text } }
    }
    // The server has ended the login, which has cleared the cache. The changes are stored after the next login.
    if (awaitsNewLogin()) keepForNextLogin('keptForms', withOwnChanges)
    else minCache.set('keptForms', withOwnChanges(minCache.get('keptForms')))
  }
  function saveDraft() {
    const now = awaitsNewLogin() ? user : currentUser()
    if (page.isClosed && !isSameUser(user, now)) return
    user = now
    saveChangesText(changesWhenLeft || changesText(currentChanges()))
  }
  /**
   * Deletes the stored changes when the member leaves the form. Further calls do nothing, since a refusal may have
   * stored the changes again.
   */
  function discardDraft() {
    if (!isOpen || changesWhenLeft) return
    saveChangesText()
    changesWhenLeft = changesText(currentChanges())
  }

  // The form may have been opened while its record was being saved, with the new values. If these can't be saved, they
  // count as changes of this form.
  void latestRequests.get(name)?.then((oldValues) => {
    if (!isOpen) return
    initial = { ...initial, ...oldValues }
    if (changesWhenLeft) changesWhenLeft = changesText(currentChanges())
  })

  watch(
    () => !!isReady(),
    (ready) => ready && !isOpen && applyChanges(savedChanges()),
    { immediate: true },
  )
  onHide(() => isOpen && (page.isClosed ? discardDraft() : saveDraft()))
  onUnload(discardDraft)

  return {
    hasChanges,
    /**
     * Calls `fill`, which fills in values from the server. Fields that the member has changed keep the member's values.
     */
    fillUnchangedFields(fill: () => void) {
      const ownChanges = isOpen ? currentChanges() : { ...savedChanges(), ...currentChanges() }
      // Resets changed fields first, or else a change would count as the server's value if `fill` leaves the field out.
      copyInto(form, initial, ownChanges)
      fill()
      applyChanges(ownChanges)
    },
    async send<Answer>(act: () => Promise<Answer>): Promise<Answer> {
      const sent = copyOf(form)
      const request = act()
      const unsaved = request.then(
        () => ({}),
        () => Object.fromEntries(Object.keys(currentChanges()).map((field) => [field, initial[field]])),
      )
      if (isEdit) latestRequests.set(name, unsaved)
      try {
        const response = await request
        initial = sent
        if (!page.isClosed) saveDraft() // keeps changes that were made during the request, to send them later
        return response
      } catch (error) {
        const isLatest = !isEdit || latestRequests.get(name) === unsaved
        if (isLatest) latestRequests.delete(name)
        // Keeps the changes for the next time that the member opens the form, unless a later request contains them.
        if (page.isClosed && isLatest) saveDraft()
        throw error
      }
    },
  }
}
