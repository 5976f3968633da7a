import { computed, ref } from 'vue'
import { onShow, router as pageStack, usePage, useRoute, useRouter } from '@/kit/pages'
import type { EditedRow } from '@/router/params'
import { isRefusal, tellRefusal } from '@/utils/failures'
import { useAction } from './use-action'
import { useKeptForm } from './use-kept-form'
import { useRecord } from './use-record'

/**
 * A page whose form adds a record or, opened with an `id`, edits one. The list that opens it gives the `record`, which
 * is drawn at once; the server's latest takes its place unless the member has begun to type.
 */
export function useRecordForm<Row>(
  form: object,
  fetch: (query: { id: string }) => Promise<{ data: Row | null }>,
  fill: (record: Row) => void,
) {
  const router = useRouter()
  const { id } = useRoute<EditedRow>().value
  const page = usePage()!
  const known: Row | undefined = page.given.record

  const text = computed(() => JSON.stringify(form))
  let savedText = text.value
  const isChanged = () => text.value !== savedText
  let stored: Row | undefined
  function take(record: Row) {
    fill(record)
    stored = record
    savedText = text.value
  }
  if (known) take(known)

  const sendForm = useKeptForm(
    {
      get entered() {
        return { stored, form }
      },
      set entered(before) {
        if (before.stored) take(before.stored)
        Object.assign(form, before.form)
      },
    },
    undefined,
    isChanged,
  )
  const isReady = ref(!id || !!known || isChanged())
  /** What another phone has deleted can't be saved. Who has begun to type keeps their text. */
  function hide(refusal: unknown): never {
    if (isRefusal(refusal)) isReady.value = isChanged()
    if (isReady.value) tellRefusal('record', refusal)
    throw refusal
  }
  /** What `mRecord` draws until then. */
  const wait = useRecord<never>(
    async () => {
      const { data } = id ? await fetch({ id }).catch(hide) : {}
      if (!data) return void (isReady.value = !id || isChanged())
      if (!isChanged()) take(data)
      isReady.value = true
    },
    { ask: 'once' },
  )

  /** A quick second tap would save twice while the page leaves. */
  let isDone = false
  const { run: leaveAfter, isBusy } = useAction(async (act: () => Promise<unknown>) => {
    if (isDone) return
    const sentText = text.value
    await sendForm(act)
    savedText = sentText
    isDone = true
    if (page.isLeft) pageStack.pages.at(-1)!.tell('outdated')
    else if (page.isTop.value) router.back()
  })

  /** Another page, such as the map, lay over this one meanwhile. What was chosen there is still to be saved. */
  onShow(() => {
    if (!isDone) return
    isDone = false
    if (!isChanged()) router.back()
  })

  return { id, isReady, wait, isChanged, isBusy, leaveAfter }
}
