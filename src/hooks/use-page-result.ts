import { onScopeDispose } from 'vue'
import type { PickupAddress } from '@/api/checkout'
import type { InvoiceTitle } from '@/api/invoice-title'
import type { MapPlace } from '@/api/map'
import type { UserAddress } from '@/api/address'
import type { ChosenCity, Id, PositionInfo } from '@/api/types'
import { onShow, router as pageStack, usePage, useRouter, type Page, type PageName, type Target } from '@/kit/pages'

/** Values that a page can return to the page that opened it. */
interface PageResults {
  /** A saved address or a position. If `is_consignee` is true, the person who picks the goods up. */
  selectAddress: PositionInfo & Partial<Omit<UserAddress, keyof PositionInfo>> & { is_consignee?: boolean }
  /** Address to which a printed invoice is sent. The goods may go to another address, which is `selectAddress`. */
  invoiceReceiver: PageResults['selectAddress']
  selectMapAddress: PositionInfo & Pick<MapPlace, 'ad_info'> & { address: string }
  /** Pickup point for a parcel. */
  selectSelfExtract: PickupAddress
  /** Pickup station for a neighbours' purchase. */
  selfLifting: { id: Id }
  selectCity: ChosenCity
  /** Invoice title that was just saved. */
  invoiceTitle: InvoiceTitle
  /** Local URL of the member's new profile picture. */
  uAvatarCropper: string
  updateNickname: string
  SetSignature: string
}
type ResultName = keyof PageResults

interface ResultRequest<Name extends ResultName = ResultName> {
  name: Name
  page: Page
  receive: (result: PageResults[Name]) => unknown
}
/** Pages that wait for a value, each with the function that takes the value. */
const waitingRequests = new Set<ResultRequest<any>>()

/**
 * Returns a function that opens another page, on which the shopper chooses or enters a value. `receive` receives the
 * value.
 *
 *   const openCityPage = usePageResult('selectCity', (chosen) => (city.value = chosen))
 *   openCityPage({ name: 'PositionChooseCity' })
 *
 * The other page returns the value by `useReturnResult`. If the app was reloaded meanwhile, `receive` receives the
 * value as soon as this page is built.
 */
export function usePageResult<Name extends ResultName>(name: Name, receive: ResultRequest<Name>['receive']) {
  const page = usePage()!
  const router = useRouter()
  const request: ResultRequest<Name> = { name, page, receive }
  const stopWaiting = () => void waitingRequests.delete(request)
  onShow(stopWaiting)
  onScopeDispose(stopWaiting)
  if (name in page.given) {
    const { [name]: result } = page.given
    // Deletes the value, or else other components that ask for the same name, such as a sheet, would also receive it.
    delete page.given[name]
    void receive(result)
  }
  return <To extends PageName>(target: Target<To>) => {
    waitingRequests.add(request)
    return router.push(target)
  }
}

/**
 * Page whose `receive` is being called. `receive` may pass the value on to a page further beneath, although its own
 * page isn't on top.
 */
let receivingPage: Page | undefined

/**
 * Returns a function that hands a value to the nearest page beneath that waits for it by `usePageResult`, and goes back
 * to that page.
 *
 *   const returnCity = useReturnResult('selectCity')
 *   returnCity(city)
 *
 * If no page waits for the value:
 * - A function as `fallback` is called with the value.
 * - A page beneath that isn't built yet, as after a reload, finds the value when it is built.
 * - A page name as `fallback` opens that page with the value, in place of this one.
 * - Without `fallback`, this page just closes.
 */
export function useReturnResult<Name extends ResultName>(
  name: Name,
  fallback?: PageName | ((result: PageResults[Name]) => unknown),
) {
  const page = usePage()!
  const router = useRouter()
  return (result: PageResults[Name]) => {
    const { pages } = pageStack
    const index = pages.indexOf(page)
    if (receivingPage !== page && page !== pages.at(-1)) return // the shopper has already left this page
    const request = [...waitingRequests].findLast(
      (one) => one.name === name && pages.slice(0, index).includes(one.page),
    )
    const beneath = pages[index - 1]
    if (request) {
      const before = receivingPage
      receivingPage = request.page
      void request.receive(result)
      receivingPage = before
    } else if (typeof fallback === 'function') return void fallback(result)
    // After a reload of the app, the page beneath is built only when the shopper returns to it. The page then takes the
    // value from `given`.
    else if (beneath?.stage.value === 'waiting' && (!fallback || beneath.record.name === fallback))
      beneath.given[name] = result
    else if (fallback) return void router.replace({ name: fallback, given: { [name]: result } })
    // Closes the pages above the page that has received the value. Some may be closed already, if `receive` has passed
    // the value on.
    const above = pageStack.pages.length - 1 - (request ? pages.indexOf(request.page) : index - 1)
    if (above > 0) pageStack.back(above)
  }
}
