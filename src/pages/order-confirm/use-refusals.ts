import { computed, ref, shallowRef, watch } from 'vue'
import { businessTypes } from '@/api/codes/cart'
import { checkoutRefusals, promotionGoodsTypes } from '@/api/codes/checkout'
import { cartDeleteUpdate } from '@/api/cart'
import type { CodeOf, Id } from '@/api/types'
import { confirm, useAction, useHasLeft } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { onOutdated, onShow, router as pageStack, usePage, useRouter, type PageName } from '@/kit/pages'
import { findNextAddress, isShoppingPlace } from '@/shop/address/use-address-list'
import { forgetSeenPrices, seenPrices } from '@/shop/payment/seen-prices'
import { useLocationStore } from '@/store/modules/location'
import { useModalStore } from '@/store/modules/modal'
import { getMapInfo, setMapInfo } from '@/store/shop'
import { formatAmount } from '@/utils/amounts'
import { showError } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { unshownOrderCodeOf } from './earlier-orders'
import { findRisenPrices } from './line-price'
import { areGoodsFree } from './checkout-from-response'
import type { Checkout } from './use-checkout'
import type { RefusedResponse } from './use-checkout-session'

interface RefusedRow {
  mpId?: Id
  mpName?: string
  mainPictureUrl?: string
  storeName?: string
  logoUrl?: string
  type?: CodeOf<typeof promotionGoodsTypes>
}

/** Dialog about goods or stores that can't be bought as they are, with two buttons to continue. */
export interface RefusalDialog {
  title: string
  list: RefusedRow[]
  confirmText: string
  cancelText: string
  confirm: () => unknown
  cancel: () => unknown
}

const priceChanged = '您购买的商品价格发生了变化，请重新确认'

/** Handles the server's refusals of the checkout: each has its own dialog or next step. */
export function useRefusals(checkout: Checkout, continueWithOrder: (orderCode: string) => unknown) {
  const page = usePage()!
  const router = useRouter()
  const hasLeft = useHasLeft()
  const refusalDialog = shallowRef<RefusalDialog>()

  const goBack = () => void (pageStack.pages.length > 1 ? router.back() : router.pushTab('Index'))
  const leaveIfNothingLoaded = () => void (checkout.info || goBack())
  const returnToCart = () =>
    checkout.params.communityGroupHermesId
      ? void router.replace({ name: 'CommunityGrouponCart' })
      : void router.pushTab('Cart')

  // Whether the shopper has left the page to choose an address. The checkout reloads when they return. If it still has
  // no address, they are asked again.
  const awaitsAddress = ref(false)
  onShow(() => {
    if (awaitsAddress.value && !checkout.isChanging) void checkout.loadForPlace()
    awaitsAddress.value = false
  })
  function openAddressForm() {
    awaitsAddress.value = true
    void router.push({ name: 'MyAddressSet', params: { save: 1 } })
  }
  /**
   * Whether an address was saved only after the shopper had left the address form. The shopper is then not asked again
   * to add an address. `onOutdated` reports such a late save, but also other changes, so its report counts only while
   * the question is open or a request is running.
   */
  let wasAddressSavedMeanwhile = false
  let closeQuestion: (() => void) | undefined
  onOutdated(() => {
    wasAddressSavedMeanwhile = !!closeQuestion || checkout.isChanging
    closeQuestion?.()
  })
  watch(
    () => checkout.isChanging,
    () => (wasAddressSavedMeanwhile = false),
  )
  async function askToAddAddress(question: string, decline: () => unknown, more?: { title: string }) {
    closeQuestion = () => useModalStore().setModalShow(false)
    const agrees = !wasAddressSavedMeanwhile && (await confirmOnPage(question, '新增收货地址', more))
    closeQuestion = undefined
    if (!wasAddressSavedMeanwhile) return agrees ? openAddressForm() : decline()
    wasAddressSavedMeanwhile = false
    await checkout.loadForPlace()
  }
  function chooseOtherAddress() {
    awaitsAddress.value = !checkout.info
    if (checkout.isAtStation) checkout.chooseStation()
    else checkout.chooseAddress()
  }

  const { run: continueWithSavedAddress } = useAction(async () => {
    const address = await findNextAddress()
    if (hasLeft()) return
    if (!address) return openAddressForm()
    const placeBefore = getMapInfo()
    // The saved address also becomes the area in which the shopper shops. This is undone if they leave before the
    // checkout has loaded.
    page.on('unload', () => void (!checkout.info && isShoppingPlace(address.id) && setMapInfo(placeBefore)))
    void useLocationStore().shopAt(address)
    await checkout.loadForPlace()
  })

  const removedIds = new Set<string>()
  const { run: removeGoods, isBusy: isRemoving } = useAction(async (rows: RefusedRow[]) => {
    for (const { mpId } of rows) removedIds.add(String(mpId))
    const { params, purchase } = checkout
    if (checkout.kind === businessTypes.mall) {
      await cartDeleteUpdate({ ...params, itemIdList: rows.map(({ mpId }) => mpId!) })
      showToast({ title: '删除成功' })
      checkout.updateCart()
      if (removedIds.size === purchase?.cartLines?.length) return goBack()
    } else {
      const { mpList = [] } = params
      if (purchase?.cartLines) showToast({ title: '请在购物车中删除失效商品' })
      const remaining = mpList.filter(
        ({ storeMpId, mpId }) => !removedIds.has(String(storeMpId)) && !removedIds.has(String(mpId)),
      )
      if (!remaining.length || remaining.length === mpList.length) return goBack()
      params.mpList = remaining
    }
    await checkout.load()
  })

  function reloadWith(change: Partial<Checkout['params']>) {
    Object.assign(checkout.params, change)
    void checkout.load()
  }

  const confirmOnPage = (content: string, confirmText: string, more: { title?: string; tip?: string } = {}) =>
    confirm({ content, confirmText, pageId: page.id, ...more })

  /**
   * Reloads the checkout. If the sum has changed, the result's `tip` names the old and the new sum. If the server has
   * refused the checkout again, the result is `undefined`.
   */
  async function reloadAndCompareSums() {
    const { info, refusal } = checkout
    await checkout.load()
    if (checkout.refusal !== refusal) return // the new refusal has its own dialog
    const sums = [info!, checkout.info!].map(({ finalAmount }) => `¥${formatAmount(finalAmount)}`)
    return { tip: sums[0] === sums[1] ? undefined : `应付金额由${sums[0]}变为${sums[1]}` }
  }

  async function confirmNewPrice() {
    checkout.params.ignore = true
    if (!checkout.info)
      return (await confirmOnPage(priceChanged, '继续结算')) ? checkout.load() : leaveIfNothingLoaded()
    const change = await reloadAndCompareSums()
    if (change) await confirmOnPage(priceChanged, '继续结算', change)
  }

  async function reloadExpiredCheckout() {
    const change = await reloadAndCompareSums()
    if (change?.tip) await confirmOnPage(priceChanged, '继续结算', change)
    else if (change) showToast({ title: '页面停留时间过长，请重新提交订单' })
  }

  /**
   * Asks whether the shopper accepts prices that have risen since they were shown in the cart or on the product's page.
   */
  async function confirmRisenPrices() {
    const hasAgreed = String(checkout.refusal?.code) === checkoutRefusals.pricesChanged
    if (!checkout.info || hasAgreed || areGoodsFree(checkout.info)) return
    const risen = findRisenPrices(checkout.info.mpList, seenPrices(!!checkout.params.mpList))
    if (!risen.length) return
    const accepts = await confirmOnPage(priceChanged, '继续结算', { tip: risen.map(({ text }) => text).join('；') })
    forgetSeenPrices(risen.map(({ key }) => key))
    if (!accepts) router.back()
  }

  async function showMessageAndLeave(content: string) {
    await confirm({ content, confirmText: '确定', showCancelButton: false, pageId: page.id })
    leaveIfNothingLoaded()
  }

  async function showMessageAndReturnToGoods(content: string) {
    await confirm({ content, confirmText: '确定', showCancelButton: false, pageId: page.id })
    const startPage = minCache.get('OrderConfirmBack')
    if (startPage && pageStack.pages.at(-2)?.record.name === startPage.name) router.back()
    else if (startPage) void router.replace({ name: startPage.name as PageName, params: startPage.params })
    else void router.pushTab('Index')
  }

  async function handleRefusal(refusal: RefusedResponse) {
    const { code, data, message, errorMessage, msg } = refusal
    const text = errorMessage || message || msg || '系统开小差了，请稍后再试'
    const list: RefusedRow[] = Array.isArray(data) ? data : []
    const showDialog = (fields: Omit<RefusalDialog, 'list' | 'cancelText' | 'cancel'> & Partial<RefusalDialog>) =>
      void (refusalDialog.value = { list, cancelText: '返回购物车', cancel: returnToCart, ...fields })
    const offerToRemoveGoods = (title: string, confirmText = '删除失效商品') =>
      list.length
        ? showDialog({ title, confirmText, confirm: () => removeGoods(list) })
        : showMessageAndReturnToGoods(text)
    const changeAddressButton = {
      confirmText: checkout.isAtStation ? '更换自提点' : '修改收货地址',
      confirm: chooseOtherAddress,
    }

    switch (String(code)) {
      case checkoutRefusals.comboUnavailable:
        return offerToRemoveGoods('您购买的套餐已失效，请重新选择', '删除套餐')
      case checkoutRefusals.goodsUnavailable:
        return offerToRemoveGoods('您购买的商品已失效')
      case checkoutRefusals.goodsRefused:
        return offerToRemoveGoods(text)
      case checkoutRefusals.notSoldThere:
        return showDialog({
          title: '您购买的商品在当前区域不可售',
          ...changeAddressButton,
          cancelText: '返回',
          cancel: leaveIfNothingLoaded,
        })
      case checkoutRefusals.tooFewThere:
        return showDialog({ title: '您购买的商品在当前区域库存不足', ...changeAddressButton })
      case checkoutRefusals.storesApart:
        return showDialog({
          title: '以下店铺无法合并结算',
          confirmText: '继续结算',
          confirm: () => reloadWith({ skipNoDelivery: true, ignore: true }),
        })
      case checkoutRefusals.extraRunOut: {
        const limited: RefusedRow = data?.errorMessage ?? {}
        const flag = limited.type === promotionGoodsTypes.gift ? 'skipOnGiftLimited' : 'skipOnExchangeLimited'
        return showDialog({
          title: message || text,
          list: [limited],
          confirmText: '继续结算',
          confirm: () => reloadWith({ [flag]: limited.mpId }),
        })
      }
      case checkoutRefusals.pricesChanged:
        return confirmNewPrice()
      case checkoutRefusals.noAddress:
        return askToAddAddress('您还没有收货地址，请新增收货地址', leaveIfNothingLoaded)
      case checkoutRefusals.unsavedPlace:
        // The order's address was just deleted. So the shopper hasn't chosen a new place, and isn't asked about one.
        if (checkout.info && !checkout.info.receiveAddress) {
          await continueWithSavedAddress()
          if (checkout.info.receiveAddress && !hasLeft()) showToast({ title: '订单信息有变化，请确认后提交' })
          return
        }
        return askToAddAddress('您在浏览商品过程中选择了新的地址，是否新建一个收货地址？', continueWithSavedAddress, {
          title: '温馨提示',
        })
      case checkoutRefusals.sessionEnded:
        return checkout.info ? reloadExpiredCheckout() : showMessageAndLeave(text)
      case checkoutRefusals.purchaseOver: {
        // The checkout's session is over. It may have become an order whose response was lost, or that couldn't be
        // confirmed in time.
        checkout.updateCart()
        const orderCode = data?.orderCode ?? unshownOrderCodeOf(checkout.params.sessionId)
        return orderCode ? continueWithOrder(orderCode) : showMessageAndReturnToGoods(text)
      }
      default:
        return checkout.info ? showError(refusal) : showMessageAndLeave(text)
    }
  }
  /** While one refusal is being handled, another can follow. */
  const refusalsBeingHandled = ref(0)
  watch(
    () => checkout.refusal,
    async (refusal) => {
      if (!refusal) return
      refusalsBeingHandled.value++
      await handleRefusal(refusal).finally(() => refusalsBeingHandled.value--)
    },
  )
  /** Whether a refusal is still being handled, by the shopper or by a request. */
  const isHandlingRefusal = computed(
    () => !!refusalsBeingHandled.value || isRemoving.value || awaitsAddress.value || !!refusalDialog.value,
  )

  return { refusalDialog, isHandlingRefusal, confirmRisenPrices }
}
