import { useReturn } from '@/hooks'
import { router as pageStack, useGiven, usePage, useRoute, useRouter } from '@/kit/pages'
import type { IdentityCheck } from '@/router/params'
import { events } from '@/utils/events'

/** Where the shopper begins again when nobody waits for the event any more, as after a reload. */
const firstPages = {
  myDestorySuccess: 'MyDestoryReason',
  setMyBankCardsuccess: 'MyBankCard',
} as const

/** What a page that checks the member knows, and where it leads. */
export function useVerification() {
  const router = useRouter()
  const params = useRoute<IdentityCheck>().value
  const given = useGiven('UserAuthChoose')
  const { isTop } = usePage()!
  const { name, successName } = params

  if (successName && !events.isHeard(successName)) useReturn()(firstPages[successName])

  return {
    params,
    given,

    /** The member has proved who they are. Whoever went back meanwhile wants no change any more. */
    pass(identification: string) {
      if (!isTop.value) return
      if (successName) events.emit(successName, { ...params, ...given, identification })
      else void router.push({ name, params, given: { ...given, identification } })
    },

    chooseOther(change: IdentityCheck = {}) {
      if (pageStack.pages.at(-2)?.record.name === 'UserAuthChoose') router.back()
      else void router.push({ name: 'UserAuthChoose', params: { ...params, ...change }, given })
    },
  }
}
