import { ref } from 'vue'
import { onHide, onShow, router as pageStack, usePage, useRoute, useRouter } from '@/kit/pages'
import type { EditedRow } from '@/router/params'
import { isRefusal, showRefusal } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { loadInTime } from '@/utils/sending'
import { useAction } from './use-action'
import { useFormDraft, type FormDraftOptions } from './use-form-draft'
import { useRecord } from './use-record'

/**
 * Behaviour of a page whose form adds a record or, if the page has an `id`, edits one.
 * If the previous page has passed the `record`, it is shown at once. The server's latest version then replaces all
 * fields that the member hasn't changed.
 */
export function useRecordForm<Row, Form extends object>(
  form: Form,
  fetch: (query: { id: string }) => Promise<{ data: Row | null }>,
  fill: (record: Row) => void,
  fields: Pick<FormDraftOptions<Form>, 'name' | 'secrets' | 'together'> = {},
) {
  const router = useRouter()
  const { id } = useRoute<EditedRow>().value
  const page = usePage()!
  const passedRecord: Row | undefined = page.given.record

  const { hasChanges, fillUnchangedFields, send } = useFormDraft(form, { ...fields, isEdit: !!id, isReady: () => !id })
  if (passedRecord) fillUnchangedFields(() => fill(passedRecord))
  const isReady = ref(!id || !!passedRecord)
  const beginRequest = newestOnly()

  /** Fills in the latest version of the record. */
  async function loadIntoForm() {
    if (!id) return
    const isNewest = beginRequest()
    try {
      const { data } = await fetch({ id })
      if (!isNewest()) return
      if (data) fillUnchangedFields(() => fill(data))
      isReady.value = !!data || hasChanges()
    } catch (error) {
      if (!isNewest()) return
      // Hides the form if the server refuses the record, which may have been deleted on another phone. A form with
      // changes stays.
      if (isRefusal(error)) isReady.value = hasChanges()
      if (isReady.value && !page.isClosed) showRefusal('record', error)
      throw error
    }
  }
  let loading: Promise<void> | undefined
  /**
   * Loading state of the record. Until the form is ready, the page passes it to `mRecord`, which shows a skeleton or
   * the reason for a failure. The record is loaded again whenever the page shows.
   */
  const loadState = useRecord<never>(() => (loading = loadIntoForm()))
  const leaving = new Promise<void>((resolve) => onHide(() => page.isClosed && resolve()))

  /** Function that leaves the page. Set once `act` has succeeded, so that a quick second tap doesn't repeat `act`. */
  let leave: (() => unknown) | undefined
  type Act = () => Promise<void | (() => unknown)>
  /** Runs `act`, then leaves the page: by the function that `act` returns, or else by a step back. */
  async function actAndLeave(act: Act) {
    if (leave) return
    leave = (await act()) ?? (() => router.back())
    if (page.isClosed) pageStack.pages.at(-1)!.emit('outdated')
    else if (page.isTop.value) await leave()
  }
  const { run: deleteAndLeave, isBusy: isDeleting } = useAction(actAndLeave)
  /**
   * Runs `act`, which saves the form, and then leaves the page. If the latest version of the record is still on its way,
   * waits for it, but only for two seconds, and not once the member has left the page.
   */
  const { run: saveAndLeave, isBusy: isSaving } = useAction((act: Act) =>
    actAndLeave(async () => {
      await loadInTime(() => Promise.race([loading, leaving]))
      return send(act)
    }),
  )

  /**
   * If the record was saved while another page was open above the form, such as the map, the form closes now. It stays
   * open if the member has chosen something there, which still has to be saved.
   */
  onShow(() => {
    const leaveNow = leave
    leave = undefined
    if (!hasChanges()) void leaveNow?.()
  })

  return { id, isReady, loadState, isChanged: hasChanges, isSaving, isDeleting, saveAndLeave, deleteAndLeave }
}
