import { showToast } from '@/kit/feedback'
import { onBackPress, usePage, useRouter } from '@/kit/pages'
import { confirm, type ModalParams } from '@/store/modules/modal'
import { useAction } from './use-action'
import { pause } from '@/utils/pause'

type Question = Omit<ModalParams, 'confirm' | 'cancel'>

/** What was entered is given up only when the shopper says so. `giveUp`: what else goes then. */
export function useLeaveQuestion(isFilled: () => unknown, question: Question = {}, giveUp = () => {}) {
  const router = useRouter()
  const texts = { content: '现在退出，您编辑的内容将不会被保存哦', confirmText: '退出', cancelText: '再想想' }
  async function ask() {
    if (!(await confirm({ ...texts, ...question }))) return
    giveUp()
    router.back()
  }
  onBackPress(() => {
    if (!isFilled()) return
    void ask()
    return false
  })
}

interface SentForm {
  /** What is missing, or false when the fields say it themselves. */
  check?: () => Promise<string | boolean> | string | boolean
  /** Answers what the shopper is told: a short text, a notice to be confirmed, or nothing. */
  send: () => Promise<string | Question | void>
  /** Whether there is something to lose. Without it nobody is asked before the page closes. */
  isFilled?: () => unknown
  leaveQuestion?: Question
  /** Where the way leads then, by the answer to the notice; else back. */
  leave?: (isConfirmed: boolean) => unknown
}

/** A page whose form is sent once: a review, a report, an application. */
export function useSentForm({ check, send, isFilled, leaveQuestion, leave }: SentForm) {
  const router = useRouter()
  const page = usePage()!
  let isSent = false
  if (isFilled) useLeaveQuestion(() => !isSent && isFilled(), leaveQuestion)

  const { run: submit, isBusy } = useAction(async () => {
    if (isSent) return
    const fault = await check?.()
    if (fault === false) return
    if (typeof fault === 'string' && fault) return showToast({ title: fault })
    const told = await send()
    isSent = true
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
