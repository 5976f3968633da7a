import { ref } from 'vue'
import { onShow, router as pageStack, usePage, useRoute, useRouter } from '@/kit/pages'
import type { EditedRow } from '@/router/params'
import { isRefusal, tellRefusal } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { useAction } from './use-action'
import { useKeptForm, type KeptForm } from './use-kept-form'
import { useRecord } from './use-record'

/**
 * A page whose form adds a record or, opened with an `id`, edits one. The list that opens it gives the `record`, which
 * is drawn at once; the server's latest takes the place of all that the member hasn't changed.
 */
export function useRecordForm<Row, Form extends object>(
  form: Form,
  fetch: (query: { id: string }) => Promise<{ data: Row | null }>,
  fill: (record: Row) => void,
  fields: Omit<KeptForm<Form>, 'isReady'> = {},
) {
  const router = useRouter()
  const { id } = useRoute<EditedRow>().value
  const page = usePage()!
  const known: Row | undefined = page.given.record

  const { isChanged, take, send } = useKeptForm(form, { ...fields, isReady: () => !id })
  if (known) take(() => fill(known))
  const isReady = ref(!id || !!known)
  /** What another phone has deleted can't be saved. Who has begun to type keeps their text. */
  function hide(refusal: unknown): never {
    if (isRefusal(refusal)) isReady.value = isChanged()
    if (isReady.value) tellRefusal('record', refusal)
    throw refusal
  }
  const begin = newestOnly()
  /** State that `mRecord` shows until the form is ready. Each show loads the record again, since a save may arrive late. */
  const wait = useRecord<never>(async () => {
    const isNewest = begin()
    const { data } = id ? await fetch({ id }).catch(hide) : {}
    if (!isNewest()) return
    if (data) take(() => fill(data))
    isReady.value = !id || !!data || isChanged()
  })

  /** Leaves the page. Set once the record is saved, so that a quick second tap doesn't save it again. */
  let leave: (() => unknown) | undefined
  /** Runs `act`, then leaves the page: by the function that `act` returns, or else by a step back. */
  const { run: leaveAfter, isBusy } = useAction(async (act: () => Promise<void | (() => unknown)>) => {
    if (leave) return
    leave = (await send(act)) ?? (() => router.back())
    if (page.isLeft) pageStack.pages.at(-1)!.tell('outdated')
    else if (page.isTop.value) await leave()
  })

  /** Another page, such as the map, lay over this one meanwhile. What was chosen there is still to be saved. */
  onShow(() => {
    const leaveNow = leave
    leave = undefined
    if (!isChanged()) void leaveNow?.()
  })

  return { id, isReady, wait, isChanged, isBusy, leaveAfter }
}
