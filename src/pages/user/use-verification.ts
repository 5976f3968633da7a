import type { Id } from '@/api/types'
import { type PageName, router as pageStack, usePage, useRoute, useRouter } from '@/kit/pages'
import { events } from '@/utils/events'

/**
 * What the pages that check the member are opened with. All of it, also what only the caller knows, travels on to
 * whoever waits for the check. A number to be checked (`sendMobile`) and the ticket (`identification`) are `given`.
 */
export interface VerificationParams {
  /** The page that opens after the check. */
  name?: PageName
  /** The event that is emitted instead. */
  successName?: keyof typeof firstPages
  scene?: Id
  /** How codes are sent: 3 to a number that needn't be the member's own. */
  type?: Id
  /** The ways to offer, such as "1,3". */
  authType?: string
  /** 2 for a member who is logged out. */
  style?: Id
  // The chosen way:
  title?: string
  /** 1 a code by SMS, 2 by e-mail, 3 the login password. */
  verType?: Id
  /** The masked number or address. */
  value?: string
  /** There is no other way. */
  hiddenOther?: boolean | string
}

/** Where the shopper begins again when nobody waits for the event any more, as after a reload. */
const firstPages = {
  myDestorySuccess: 'MyDestoryReason',
  setMyBankCardsuccess: 'MyBankCard',
} as const

export function useVerification() {
  const router = useRouter()
  const params = useRoute<VerificationParams>().value
  const { given, isTop } = usePage()!
  const { name, successName } = params

  if (successName && !events.isHeard(successName)) void router.replace({ name: firstPages[successName] })

  return {
    params,
    given,

    /** The member has proved who they are. Whoever went back meanwhile wants no change any more. */
    pass(identification: string) {
      if (!isTop.value) return
      if (successName) events.emit(successName, { ...params, ...given, identification })
      else void router.push({ name, params, given: { ...given, identification } })
    },

    chooseOther(change: VerificationParams = {}) {
      if (pageStack.pages.at(-2)?.record.name === 'UserAuthChoose') router.back()
      else void router.push({ name: 'UserAuthChoose', params: { ...params, ...change }, given })
    },
  }
}
