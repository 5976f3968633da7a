import { showToast } from '@/kit/feedback'
import { onBackPress, router as pageStack, usePage, useRouter } from '@/kit/pages'
import { confirm, type ModalParams } from '@/store/modules/modal'
import { useAction } from './use-action'
import { useHasLeft } from './use-has-left'
import { useFormDraft, type FormDraftOptions } from './use-form-draft'
import { textOfMarkup } from '@/utils/markup-text'
import { pause } from '@/utils/pause'

type Question = Omit<ModalParams, 'confirm' | 'cancel'>

/**
 * Asks for confirmation when the shopper goes back from a page with unsaved entries. `beforeLeaving` is called if the
 * shopper confirms. Returns a function that tells whether the page stays open. While the question is open, this
 * function waits for the shopper's choice.
 */
export function useLeaveConfirmation(
  hasUnsavedInput: () => unknown,
  question: Question = {},
  beforeLeaving = () => {},
) {
  const router = useRouter()
  const hasLeft = useHasLeft()
  const texts = { content: '现在退出，您编辑的内容将不会被保存哦', confirmText: '退出', cancelText: '再想想' }
  let leaves: Promise<boolean> | undefined
  async function confirmLeaving() {
    leaves = confirm({ ...texts, ...question })
    if (!(await leaves)) return
    beforeLeaving()
    router.back()
  }
  onBackPress(() => {
    if (!hasUnsavedInput()) return
    void confirmLeaving()
    return false
  })
  return async () => !(await leaves) && !hasLeft()
}

interface SubmitFormOptions<Form> extends FormDraftOptions<Form> {
  /**
   * Checks the entries before the form is sent. Returns a message if some are missing or wrong, or false if the fields
   * show such messages themselves. With true or an empty text, the form is sent.
   */
  check?: () => Promise<string | boolean> | string | boolean
  /** Sends the form. Returns the message to show afterwards: a text for a toast, the texts of a dialog, or nothing. */
  send: () => Promise<string | Question | void>
  /** Whether the form has entries that could get lost. If missing, the page closes without a question. */
  hasUnsavedInput?: () => unknown
  leaveQuestion?: Question
  /** Entered fields, which are restored if the phone closes the app. */
  form?: Form
  /**
   * Leaves the page after the form was sent. `isConfirmed` is the shopper's choice in the dialog that `send` has
   * returned. Without this function, the app goes back to the page before. Not called if the shopper has already left
   * the page.
   */
  leave?: (isConfirmed: boolean) => unknown
}

/**
 * Behaviour of a page whose form is sent once, such as a review, a report or an application. If the shopper leaves the
 * page before the request starts, nothing is sent. If they leave during the request, there is no question, and the
 * result is shown on the next page.
 */
export function useSubmitForm<Form extends object>({
  check,
  send,
  hasUnsavedInput = () => false,
  leaveQuestion,
  form,
  leave,
  ...fields
}: SubmitFormOptions<Form>) {
  const router = useRouter()
  const page = usePage()!
  /** Whether the request is running or has succeeded. */
  let isSent = false
  const draft = form && useFormDraft(form, fields)
  const staysOnPage = useLeaveConfirmation(() => !isSent && hasUnsavedInput(), leaveQuestion)

  const { run: submit, isBusy } = useAction(async () => {
    if (isSent) return
    const errorMessage = await check?.()
    if (errorMessage === false) return
    if (typeof errorMessage === 'string' && errorMessage) return showToast({ title: errorMessage })
    if (!(await staysOnPage())) return
    isSent = true
    const result = await (draft ? draft.send(send) : send()).catch((error) => {
      isSent = false
      throw error
    })
    if (page.isClosed) {
      const { title, content } = typeof result === 'object' ? result : { title: result }
      showToast({ title: textOfMarkup(title || content || '提交成功') })
      return pageStack.pages.at(-1)!.emit('outdated')
    }
    let isConfirmed = false
    if (typeof result === 'object') isConfirmed = await confirm({ showCancelButton: false, pageId: page.id, ...result })
    else if (result) {
      showToast({ title: result })
      await pause(2000)
    }
    await (leave ? leave(isConfirmed) : router.back())
  })
  return { submit, isBusy }
}
