import { onScopeDispose } from 'vue'
import type { PickupAddress } from '@/api/checkout'
import type { InvoiceTitle } from '@/api/invoice-title'
import type { MapPlace } from '@/api/map'
import type { UserAddress } from '@/api/address'
import type { ChosenCity, Id, PositionInfo } from '@/api/types'
import { onShow, router as pageStack, usePage, useRouter, type Page, type PageName, type Target } from '@/kit/pages'

/** What one page can have chosen or entered on another. */
interface PageAnswers {
  /** A saved address, a pick-up person (`is_consignee`) or a position. */
  selectAddress: PositionInfo & Partial<Omit<UserAddress, keyof PositionInfo>> & { is_consignee?: boolean }
  /** The same for an invoice on paper: where the goods go is something else. */
  invoiceReceiver: PageAnswers['selectAddress']
  selectMapAddress: PositionInfo & Pick<MapPlace, 'ad_info'> & { address: string }
  /** A point where a parcel can wait. */
  selectSelfExtract: PickupAddress
  /** The community's station. */
  selfLifting: { id: Id }
  selectCity: ChosenCity
  /** As it was just saved. */
  invoiceTitle: InvoiceTitle
  /** For the member's profile: a picture's local address, and two texts. */
  uAvatarCropper: string
  updateNickname: string
  SetSignature: string
}
type AnswerName = keyof PageAnswers

interface Question<Name extends AnswerName = AnswerName> {
  name: Name
  page: Page
  take: (answer: PageAnswers[Name]) => unknown
}
/** Those whose pages wait under the one that was opened for them. */
const open = new Set<Question<any>>()

/**
 * Opens a page where something is chosen or entered. The answer may also come from a page that was opened there in
 * turn. After a reload nobody waits any more: a page that is built anew for the answer is `given` it by its name.
 */
export function usePageAnswer<Name extends AnswerName>(name: Name, take: Question<Name>['take']) {
  const page = usePage()!
  const router = useRouter()
  const question: Question<Name> = { name, page, take }
  const end = () => void open.delete(question)
  onShow(end)
  onScopeDispose(end)
  if (name in page.given) {
    const { [name]: answer } = page.given
    delete page.given[name] // what else asks for it here, such as a sheet, has another one in mind
    void take(answer)
  }
  return <To extends PageName>(target: Target<To>) => {
    open.add(question)
    return router.push(target)
  }
}

/** The page that is being answered: it may hand the answer on to who has asked it. */
let passing: Page | undefined

/**
 * Answers the nearest page beneath that has asked, and returns to it. Where nobody has, the page beneath is given the answer
 * if it is still to be built; or `otherwise` tells which page is opened with it, or what else to do.
 */
export function useAnswer<Name extends AnswerName>(
  name: Name,
  otherwise?: PageName | ((answer: PageAnswers[Name]) => unknown),
) {
  const page = usePage()!
  const router = useRouter()
  return (answer: PageAnswers[Name]) => {
    const { pages } = pageStack
    const place = pages.indexOf(page)
    if (passing !== page && page !== pages.at(-1)) return // the shopper has left it at that
    const question = [...open].findLast((one) => one.name === name && pages.slice(0, place).includes(one.page))
    const beneath = pages[place - 1]
    if (question) {
      const before = passing
      passing = question.page
      void question.take(answer)
      passing = before
    } else if (typeof otherwise === 'function') return void otherwise(answer)
    // The phone had ended the app meanwhile: who has asked is built anew.
    else if (beneath?.stage.value === 'waiting' && (!otherwise || beneath.record.name === otherwise))
      beneath.given[name] = answer
    else if (otherwise) return void router.replace({ name: otherwise, given: { [name]: answer } })
    // Who has handed it on is closed already.
    const above = pageStack.pages.length - 1 - (question ? pages.indexOf(question.page) : place - 1)
    if (above > 0) pageStack.back(above)
  }
}
