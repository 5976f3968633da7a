import type { CombineChoice, IngredientChoice, OrderConfirmParams } from '@/api/checkout'
import { businessTypes } from '@/api/codes/cart'
import type { CombineGroup, CombineItem } from '@/api/price'
import {
  cardAdd,
  type CartAddition,
  type CartLineChoice,
  type MaterialGroup,
  type ProductAttribute,
  type ProductSku,
  type SpecCombination,
  type SpecGroup,
  type SpecMaterialGroup,
  type SpecValue,
} from '@/api/product'
import type { Id } from '@/api/types'
import { ensureLoggedIn } from '@/hooks'
import { showToast } from '@/kit/feedback'
import type { Router } from '@/kit/pages'
import { receiveCouponsForCart, storedPromisedCoupons } from '@/shop/coupon/promised-coupons'
import { noCartKey, saveSeenPrices } from '@/shop/payment/seen-prices'
import { openCheckout } from '@/shop/payment/open-checkout'
import { useCartStore } from '@/store/modules/cart'
import { getMapInfo } from '@/store/shop'
import { events } from '@/utils/events'
import { limitOrInfinity } from '@/utils/limit-or-infinity'
import { formHasValue } from '@/utils/form-has-value'
import { parseList } from '@/utils/request/json-text'
import { hasId } from '@/utils/same-id'

type Maybe<T> = T | null | undefined

/** Whether an extra, or a product that is part of a combo, is sold out. If its stock is unknown, it can be bought. */
export const isSoldOut = (stock?: number) => stock !== undefined && stock <= 0
export const knownStocksOf = (parts: CombineItem[]) =>
  parts.flatMap(({ stockNum }) => (stockNum === undefined ? [] : limitOrInfinity(stockNum)))

/**
 * Returns options with their codes as text, so that they can be compared with the codes of the variants. The server
 * sends some codes as numbers.
 */
const specValuesOf = (selectValues: ProductAttribute['selectValues']): SpecValue[] =>
  parseList(selectValues).map((value) => ({ ...value, code: String(value.code) }))

const getSpecList = (attributes: Maybe<ProductAttribute[]>): SpecGroup[] =>
  (attributes ?? []).map(({ attValue, selectValues }) => ({ title: attValue, list: specValuesOf(selectValues) }))

const getSpecCombinationList = (
  skus: Maybe<ProductSku[]>,
  picture: string | undefined,
  attributes: Maybe<ProductAttribute[]>,
): SpecCombination[] =>
  (skus ?? []).map((sku) => {
    const { serialAttrList = [], merchantProdMedia, packageNum, packagePrice } = sku.serialProductVO
    const valueByAttribute = new Map(serialAttrList.map((value) => [String(value.attNameId), value]))
    const values = (attributes ?? []).map(({ attNameId }) => valueByAttribute.get(String(attNameId)))
    return {
      ...sku,
      specs: values.map((value) => String(value?.attValueVCode ?? '')),
      attrs: values.map((value) => value?.attValue ?? ''),
      src: merchantProdMedia?.pictureUrl || picture,
      packageNum,
      packagePrice,
    }
  })

const getSpecMaterialList = (groups: Maybe<MaterialGroup[]>): SpecMaterialGroup[] =>
  (groups ?? []).map((group) => ({ ...group, materialList: group.mpChargings ?? [] }))

/** Returns the chosen extras by group. Groups without chosen extras are left out. */
const chosenMaterialsByGroup = (groups: SpecMaterialGroup[], ids: Id[]) =>
  groups
    .map(({ id, materialList }) => ({ id, chosen: materialList.filter(({ storeMpId }) => hasId(ids, storeMpId)) }))
    .filter(({ chosen }) => chosen.length)
const chosenPartsByGroup = (groups: CombineGroup[], ids: Id[]) =>
  groups
    .map(({ id, mpCombineList = [] }) => ({ id, chosen: mpCombineList.filter(({ subMpId }) => hasId(ids, subMpId)) }))
    .filter(({ chosen }) => chosen.length)

const getMaterialGroupList = (groups: SpecMaterialGroup[], ids: Id[]) =>
  chosenMaterialsByGroup(groups, ids).map(({ id, chosen }) => ({
    id,
    materialList: chosen.map(({ storeMpId }) => ({ num: 1, storeMpId })),
  }))

const getCombinationGroupList = (groups: CombineGroup[], ids: Id[]) =>
  chosenPartsByGroup(groups, ids).map(({ id, chosen }) => ({
    id,
    combinationList: chosen.map(({ subMpId }) => ({ storeMpId: subMpId })),
  }))

const getIngredientList = (groups: SpecMaterialGroup[], ids: Id[]): IngredientChoice[] =>
  chosenMaterialsByGroup(groups, ids).flatMap(({ id: groupId, chosen }) =>
    chosen.map(({ id, storeMpId }) => ({ num: 1, refMpId: storeMpId, groupId, ingredientId: id })),
  )

const getCheckedCombine = (groups: CombineGroup[], ids: Id[]) =>
  chosenPartsByGroup(groups, ids).flatMap(({ chosen }) => chosen)

const getChildren = (groups: CombineGroup[], ids: Id[]): CombineChoice[] =>
  chosenPartsByGroup(groups, ids).flatMap(({ id, chosen }) =>
    chosen.map(({ combineGroupId = id, subMpId, subNum = 1 }) => ({
      groupId: combineGroupId,
      storeMpId: subMpId,
      num: subNum,
    })),
  )

interface CartRequest
  extends CartLineChoice, Partial<Pick<CartAddition, 'businessType' | 'refId' | 'hermesOrderCode'>> {
  /** Message that is shown when the goods have been added. */
  title?: string
}

/**
 * Adds goods to the cart. Guests are sent to the login first. Rejects if the goods can't be added.
 * The event `addCartSuccess` follows when the promised coupons are received, since prices in the cart include them.
 */
async function addToCart({
  title = '添加成功~',
  businessType = businessTypes.mall,
  refId = null,
  hermesOrderCode = null,
  storeMpId,
  num,
  materialGroupList = [],
  combinationGroupList = [],
  packageHermes = null,
  liveId,
}: CartRequest) {
  if (!(await ensureLoggedIn())) throw { message: '请先登录' }
  const { provinceCode, cityCode, regionCode, latitude, longitude } = getMapInfo()
  const promisedCoupons = storedPromisedCoupons()
  await cardAdd({
    addAddress: { provinceCode, cityCode, regionCode, latitude, longitude },
    businessType,
    refId,
    hermesOrderCode,
    detail: { itemType: 0, num, storeMpId, materialGroupList, combinationGroupList, packageHermes, liveId },
  })
  showToast({ title, icon: 'none' })
  const cart = useCartStore()
  void cart.getCount()
  void cart.getCount2()
  void receiveCouponsForCart(promisedCoupons).then(() => events.emit('addCartSuccess'))
}

interface Purchase extends Omit<OrderConfirmParams, 'mpList'> {
  router: Router
  storeMpId: Id
  num: number
  liveId?: Id
  mainHermesId?: Id | null
  ingredientList?: IngredientChoice[]
  children?: CombineChoice[]
  /** Price of one piece in yuan, as the shopper sees it. */
  price?: number | null
}

/** Opens the checkout for a single product, without the cart. */
async function openCheckoutForProduct({
  router,
  storeMpId,
  num,
  liveId,
  ingredientList,
  mainHermesId,
  children,
  price,
  ...purchase
}: Purchase) {
  const line = { storeMpId, num, ...formHasValue({ liveId, ingredientList, mainHermesId, children }) }
  saveSeenPrices(noCartKey, price == null ? [] : [[line, price]])
  void openCheckout(router, { ...purchase, mpList: [line] })
}

async function openArrivalNotice(router: Router, mpId: Id, areaCode?: Id) {
  void router.push({ name: 'ProductArrivalNotice', params: { mpId, areaCode } })
}

/**
 * Functions for the add-to-cart sheet. They convert a product's data into options, and the shopper's choice into params
 * for cart and checkout. `cart`, `buy` and `notice` are the actions of its buttons.
 */
export const skuHelpers = {
  getSpecList,
  getSpecCombinationList,
  getSpecMaterialList,
  getMaterialGroupList,
  getCombinationGroupList,
  getIngredientList,
  getChildren,
  getCheckedCombine,
  cart: addToCart,
  buy: openCheckoutForProduct,
  notice: openArrivalNotice,
}
