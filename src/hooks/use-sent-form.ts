import { showToast } from '@/kit/feedback'
import { onBackPress, router as pageStack, usePage, useRouter } from '@/kit/pages'
import { confirm, type ModalParams } from '@/store/modules/modal'
import { useAction } from './use-action'
import { useHasLeft } from './use-has-left'
import { useKeptForm, type KeptForm } from './use-kept-form'
import { markupText } from '@/utils/markup-text'
import { pause } from '@/utils/pause'

type Question = Omit<ModalParams, 'confirm' | 'cancel'>

/**
 * What was entered is given up only when the shopper says so. `giveUp`: what else goes then. Answers with a function that
 * tells whether they stay, once they have said it.
 */
export function useLeaveQuestion(isFilled: () => unknown, question: Question = {}, giveUp = () => {}) {
  const router = useRouter()
  const hasLeft = useHasLeft()
  const texts = { content: '现在退出，您编辑的内容将不会被保存哦', confirmText: '退出', cancelText: '再想想' }
  let leaves: Promise<boolean> | undefined
  async function ask() {
    leaves = confirm({ ...texts, ...question })
    if (!(await leaves)) return
    giveUp()
    router.back()
  }
  onBackPress(() => {
    if (!isFilled()) return
    void ask()
    return false
  })
  return async () => !(await leaves) && !hasLeft()
}

interface SentForm<Form> extends KeptForm<Form> {
  /** What is missing, or false when the fields say it themselves. */
  check?: () => Promise<string | boolean> | string | boolean
  /** Answers what the shopper is told: a short text, a notice to be confirmed, or nothing. */
  send: () => Promise<string | Question | void>
  /** Whether there is something to lose. Without it nobody is asked before the page closes. */
  isFilled?: () => unknown
  leaveQuestion?: Question
  /** The entered fields, which come back after the phone has ended the app. */
  form?: Form
  /** Where the way leads then, by the answer to the notice; else back. */
  leave?: (isConfirmed: boolean) => unknown
}

/**
 * A page whose form is sent once: a review, a report, an application. Whoever leaves before it goes out has given it up;
 * from then on there is nothing left to ask, and they read on the next page what has come of it.
 */
export function useSentForm<Form extends object>({
  check,
  send,
  isFilled = () => false,
  leaveQuestion,
  form,
  leave,
  ...fields
}: SentForm<Form>) {
  const router = useRouter()
  const page = usePage()!
  /** On its way, or there. */
  let isSent = false
  const kept = form && useKeptForm(form, fields)
  const stays = useLeaveQuestion(() => !isSent && isFilled(), leaveQuestion)

  const { run: submit, isBusy } = useAction(async () => {
    if (isSent) return
    const fault = await check?.()
    if (fault === false) return
    if (typeof fault === 'string' && fault) return showToast({ title: fault })
    if (!(await stays())) return
    isSent = true
    const told = await (kept ? kept.send(send) : send()).catch((error) => {
      isSent = false
      throw error
    })
    if (page.isLeft) {
      const { title, content } = typeof told === 'object' ? told : { title: told }
      showToast({ title: markupText(title || content || '提交成功') })
      return pageStack.pages.at(-1)!.tell('outdated')
    }
    let isConfirmed = false
    if (typeof told === 'object') isConfirmed = await confirm({ showCancelButton: false, pageId: page.id, ...told })
    else if (told) {
      showToast({ title: told })
      await pause(2000)
    }
    await (leave ? leave(isConfirmed) : router.back())
  })
  return { submit, isBusy }
}
