// Opens links that shoppers share. Such a link doesn't name a page, but contains a short code. The server knows what
// the code stands for: a kind, such as a product or a live stream (`bizType`), and a value, such as its id
// (`bizValue`).
import { ShareBizType } from '@/api/codes/share'
import { shareParam, type ShareCodeInfo } from '@/api/common'
import { showToast } from '@/kit/feedback'
import type { LaunchOptions } from '@/kit/app-links'
import { type Page, type PageName, type PageParams, router, type Target } from '@/kit/pages'
import { useAppStore } from '@/store/modules/app'
import { showRefusal } from '@/utils/failures'
import { runWithBackgroundRetries, isRetryable } from '@/utils/background-retries'
import { minCache } from '@/utils/min-cache'
import { parseRecord } from '@/utils/request/json-text'

interface ShareQuery {
  shareCode: string
  /** Id of a product. It replaces the product that is stored with the share code. */
  paramId?: string
  shareName?: string
  shareAgentUserId?: string
}

interface Share extends ShareCodeInfo {
  launch: ShareQuery
  /**
   * Returns the value that the server has stored for the share code, as a record. Throws an error if the value isn't a
   * record.
   */
  readRecord: () => Record<string, any>
}

/**
 * Returns the login, from which new shoppers get to the registration. The target is empty for members, since they are
 * registered already.
 */
function registrationPage({ bizType, launch: { shareCode, shareName, shareAgentUserId } }: Share): Target {
  if (minCache.get('ut')) return {}
  return { name: 'UserLogin', params: { redirect: 'Index', shareCode, shareName, shareAgentUserId, type: bizType } }
}
/**
 * Returns the login for an invitation by a printed code. The link doesn't name the member who invites, but the code's
 * stored value does.
 */
function posterRegistrationPage({ launch, ...share }: Share) {
  const owner = parseRecord<{ userId?: string }>(share.bizValue)?.userId
  return registrationPage({ ...share, launch: { ...launch, shareAgentUserId: launch.shareAgentUserId ?? owner } })
}
const orderHelpPage = ({ bizType, readRecord }: Share): Target => ({
  name: 'MyOrderHelp',
  params: { orderCode: readRecord().orderCode, type: bizType },
})
const pageWithoutParams = (name: PageName) => (): Target => ({ name })
const pageWithValue =
  <Name extends keyof PageParams>(name: Name, param: keyof PageParams[Name] & string) =>
  ({ bizValue }: Share): Target => ({
    name,
    params: { [param]: bizValue },
  })
const pageWithShareCode =
  (name: PageName) =>
  ({ launch }: Share): Target => ({ name, params: { shareCode: launch.shareCode } })
const pageWithProduct =
  (name: PageName) =>
  ({ readRecord }: Share): Target => {
    const { id, mpId } = readRecord()
    return { name, params: { id, mpId } }
  }

/** Functions that return the page to open, by the kind of the shared content. */
const pages: Record<number, (share: Share) => Target> = {
  [ShareBizType.product]: ({ bizValue, readRecord, launch: { paramId, shareCode, shareName } }) => {
    const bareId = paramId || (/^\d+$/.test(bizValue) && bizValue)
    const { mpId, pageType } = bareId ? { mpId: bareId } : readRecord()
    return { name: 'ProductDetail', params: { mpId, pageType, shareCode, shareName, type: 2 } }
  },
  [ShareBizType.invitation]: registrationPage,
  [ShareBizType.printedInvitation]: posterRegistrationPage,
  [ShareBizType.discountCode]: ({ shareCode }) => ({ name: 'MyDiscountCodeReceive', params: { shareCode } }),
  [ShareBizType.live]: pageWithValue('Livestream', 'liveId'),
  [ShareBizType.orderHelp]: orderHelpPage,
  [ShareBizType.givenCoupon]: pageWithShareCode('MyCouponReceive'),
  [ShareBizType.couponHelp]: pageWithShareCode('MyCouponHelpSuccess'),
  [ShareBizType.post]: pageWithValue('MyPostDetail', 'id'),
  [ShareBizType.groupBuy]: ({ readRecord }) => {
    const { groupBuyCode, hermesId } = readRecord()
    return { name: 'HermesCollageDetailShare', params: { code: groupBuyCode, hermesId, share: true } }
  },
  [ShareBizType.bargain]: ({ readRecord }) => {
    const { bargainOrderId, hermesId } = readRecord()
    return { name: 'HermesBargainLink', params: { id: bargainOrderId, hermesId, share: true } }
  },
  [ShareBizType.activity]: pageWithValue('ActivityDetail', 'id'),
  [ShareBizType.topic]: pageWithValue('TopicDetail', 'id'),
  [ShareBizType.groupBuyPage]: pageWithoutParams('HermesCollage'),
  [ShareBizType.bargainPage]: pageWithoutParams('HermesBargain'),
  [ShareBizType.seckillPage]: pageWithoutParams('HermesSeckill'),
  [ShareBizType.trialPage]: pageWithoutParams('HermesTrial'),
  [ShareBizType.turntable]: pageWithValue('ActivityLuckyTurntable', 'hermesId'),
  [ShareBizType.goldenEggs]: pageWithValue('ActivityGoldenEggs', 'hermesId'),
  [ShareBizType.shakeIt]: pageWithValue('ActivityShakeIt', 'hermesId'),
  [ShareBizType.pointsMall]: pageWithoutParams('IntegralMall'),
  [ShareBizType.marketingPage]: ({ readRecord }) => {
    const { id, type } = readRecord()
    return { name: 'ExampleMarketing', params: { id, type } }
  },
  [ShareBizType.orderGift]: orderHelpPage,
  [ShareBizType.ownConsults]: pageWithoutParams('MyConsultList'),
  [ShareBizType.ownConsult]: pageWithValue('MyConsultDetail', 'id'),
  [ShareBizType.ownQuestions]: pageWithoutParams('MyQaList'),
  [ShareBizType.ownQuestion]: pageWithValue('MyQaReply', 'id'),
  [ShareBizType.productConsults]: pageWithValue('ProductConsultList', 'mpId'),
  [ShareBizType.productConsult]: pageWithProduct('ProductConsultDetail'),
  [ShareBizType.productQuestions]: pageWithValue('ProductQaList', 'mpId'),
  [ShareBizType.productQuestion]: pageWithProduct('ProductQaDetail'),
  [ShareBizType.scratchCard]: pageWithValue('ActivityScratchCard', 'hermesId'),
}
const typesReplacingThePage: number[] = [ShareBizType.invitation, ShareBizType.printedInvitation]

/** Returns the page to which a share code leads. The target is empty if the code opens no page. */
export async function getShareData(launch: ShareQuery): Promise<{ params: Target; jumpType: 'push' | 'replace' }> {
  const { data } = await shareParam({ shareCode: launch.shareCode })
  const { bizType } = data
  const readRecord = () => {
    const found = parseRecord<Record<string, any>>(data.bizValue)
    if (found) return found
    throw new TypeError(`share code ${launch.shareCode} holds no record`)
  }
  if (bizType === ShareBizType.neighbours) useAppStore().setGroupPopupInfo(readRecord())
  return {
    params: pages[bizType]?.({ ...data, launch, readRecord }) ?? {},
    jumpType: typesReplacingThePage.includes(bizType) ? 'replace' : 'push',
  }
}

/**
 * Opens the home page, which shows the invitation to a neighbours' purchase in a dialog. If the shopper has typed
 * something on an open page, the invitation waits until they go to the home page themselves.
 */
function openHomeForInvitation() {
  const isElsewhere =
    router.currentRoute.name !== 'Index' && !router.pages.some(({ hasUnsavedInput }) => hasUnsavedInput.value)
  if (useAppStore().groupShow && isElsewhere) return router.pushTab('Index')
}

/**
 * Link that was opened last, with its page. If the shopper taps the same link again in a chat while that page is on
 * top, the page stays as it is.
 */
let latestOpened: { link: string; page?: Page } | undefined

/**
 * Opens the page to which a shared link leads, and resolves when that is done. Never rejects: after a link that doesn't
 * work, the shopper stays where they are. Without a network, the link opens when the network is back, unless the
 * shopper has left the page by then.
 */
export async function shareJump({ query }: LaunchOptions, isStillWanted = () => true): Promise<void> {
  const { shareCode, shareName, shareAgentUserId, paramId } = query
  const link = JSON.stringify(query)
  if (!shareCode || (latestOpened?.link === link && latestOpened.page === router.pages.at(-1))) return
  let mayStillOpen = isStillWanted
  async function openSharedPage() {
    if (!mayStillOpen()) return
    const { params, jumpType } = await getShareData({ shareCode, shareName, shareAgentUserId, paramId })
    if (!mayStillOpen()) return
    if (!params.name) return openHomeForInvitation()
    // Keeps the page for later if the shopper's place isn't known, since they have to choose the place first.
    if (!minCache.get('position')?.longitude) minCache.set('onLocation', { query: params })
    const before = router.pages.at(-1)
    // A page on which something was typed stays open beneath the new one.
    await router[before?.hasUnsavedInput.value ? 'push' : jumpType](params)
    const page = router.pages.at(-1)
    if (page !== before) latestOpened = { link, page }
  }
  function handleError(error: unknown) {
    if (isRetryable(error)) throw error
    showRefusal('shareJump', error)
  }
  const waitForNetwork = () => {
    const page = router.pages.at(-1)
    mayStillOpen = () => isStillWanted() && router.pages.at(-1) === page
    showToast({ title: '网络恢复后将打开分享的内容' })
  }
  // Resolves only once the link has opened, or was refused by the server. Until then, the caller keeps the link for a
  // reload.
  await new Promise<void>(
    (resolve) =>
      void runWithBackgroundRetries(() => openSharedPage().catch(handleError).then(resolve)).catch(waitForNetwork),
  )
}
