import { useReturnToPage } from '@/hooks'
import { router as pageStack, useGivenData, usePage, useRoute, useRouter } from '@/kit/pages'
import type { IdentityCheck } from '@/router/params'
import { events } from '@/utils/events'

/**
 * Pages on which the member begins again if the page that asked for the identity check is gone, as after a reload. The
 * keys are the names of the events by which that page would have continued.
 */
const firstPages = {
  myDestorySuccess: 'MyDestoryReason',
  setMyBankCardsuccess: 'MyBankCard',
} as const

/** Returns the data of a page that checks the member's identity, and functions for continuing after it. */
export function useVerification() {
  const router = useRouter()
  const params = useRoute<IdentityCheck>().value
  const given = useGivenData('UserAuthChoose')
  const { isTop } = usePage()!
  const { name, successName } = params

  if (successName && !events.hasHandlers(successName)) useReturnToPage()(firstPages[successName])

  return {
    params,
    given,

    /** Continues after the member has proved their identity, unless they have left the page meanwhile. */
    continueWithProof(identification: string) {
      if (!isTop.value) return
      if (successName) events.emit(successName, { ...params, ...given, identification })
      else void router.push({ name, params, given: { ...given, identification } })
    },

    chooseOtherMethod(changedParams: IdentityCheck = {}) {
      if (pageStack.pages.at(-2)?.record.name === 'UserAuthChoose') router.back()
      else void router.push({ name: 'UserAuthChoose', params: { ...params, ...changedParams }, given })
    },
  }
}
