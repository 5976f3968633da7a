import { computed, ref, shallowRef, type Ref } from 'vue'
import { businessTypes } from '@/api/codes/cart'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { combineTypes, type MpPriceStock } from '@/api/price'
import type { KnownGoods } from '@/api/product'
import type { Id } from '@/api/types'
import { limitOrInfinity } from '@/utils/limit-or-infinity'
import { pointPriceOf } from '@/utils/goods-price'
import { hasId, sameId } from '@/utils/same-id'
import { promotionForVariant } from './promotion-params'
import { isPointsPage, type SkuGoods, type SkuSettings } from './sku-goods'
import { isSoldOut, skuHelpers, knownStocksOf } from './sku-helpers'

export type SkuButton = 'cart' | 'buy' | 'notice' | 'confirm' | 'reset' | 'oneCollage' | 'initiateCollage'

const sum = (amounts: (number | null | undefined)[]) => amounts.reduce<number>((total, one) => total + (one ?? 0), 0)
const highest = (amounts: number[]) => Math.max(0, ...amounts)

/**
 * Returns how many pieces a promotion or the points mall still allows, or `undefined` if there is no limit.
 * `isPersonal` says whether the sheet shows the limit as the member's own.
 */
function purchaseLimitOf({ hermesId, hermesStockNum, limitRule, ...price }: Partial<MpPriceStock>) {
  const remaining = limitOrInfinity(hermesStockNum)
  if (hermesId && remaining < Infinity) return { num: remaining, isPersonal: !limitRule }
  const { exchangeNum, totalNum } = pointPriceOf(price) ?? {}
  return exchangeNum === undefined
    ? undefined
    : { num: Math.min(limitOrInfinity(totalNum), exchangeNum), isPersonal: true }
}

/**
 * Returns the shopper's choices in the add-to-cart sheet, and everything that depends on them, such as price, stock and
 * buttons.
 */
export function useSkuChoice(settings: Readonly<SkuSettings>, goods: Readonly<Ref<SkuGoods>>) {
  const isPoints = computed(() => isPointsPage(settings))
  /**
   * Codes of the options that the shopper has chosen. Before the first choice, this is `undefined`, and the sheet shows
   * the variant `settings.skuId` as chosen.
   */
  const chosenSpecs = shallowRef<string[]>()
  const chosenMaterialIds = shallowRef<Id[]>([])
  const chosenCombineIds = shallowRef<Id[]>([])
  const wantedCount = ref(1)

  function resetChoices() {
    chosenSpecs.value = undefined
    chosenMaterialIds.value = settings.materialIds ?? []
    chosenCombineIds.value = settings.combineIds ?? []
    wantedCount.value = Number(settings.stepperMin ?? 1)
  }

  /**
   * Code of the chosen option in each group, or an empty text. All are empty if the chosen variant isn't sold in the
   * current place.
   */
  const specsS = computed(() => {
    const { specList, specCombinationList } = goods.value
    const wantedSpecs =
      chosenSpecs.value ?? specCombinationList.find(({ skuId }) => skuId && sameId(skuId, settings.skuId))?.specs
    const isSold = specCombinationList.some(({ specs }) =>
      wantedSpecs?.every((code, index) => !code || code === specs[index]),
    )
    return wantedSpecs && isSold ? wantedSpecs : specList.map(() => '')
  })
  const current = computed(() => {
    const { spu, specList, specCombinationList } = goods.value
    const codes = specsS.value.join()
    if (specList.length) return codes ? specCombinationList.findIndex(({ specs }) => specs.join() === codes) : -1
    // Finds the variant of a product without options. This is the only variant, or the one whose price the shopper has
    // seen.
    const shownId = settings.skuId || spu.skuId
    return specCombinationList.length === 1 ? 0 : specCombinationList.findIndex(({ skuId }) => sameId(skuId, shownId))
  })
  const chosenSku = computed(() => goods.value.specCombinationList[current.value])
  /**
   * Price and stock of what the shopper buys: the chosen variant of a series (a product with variants), or the product
   * itself.
   */
  const sku = computed<KnownGoods>(() => (goods.value.isSeries ? (chosenSku.value ?? {}) : goods.value.spu))

  /**
   * Ids of the chosen extras. Extras that have sold out meanwhile are left out, since the shopper couldn't deselect
   * them.
   */
  const materialIds = computed(() =>
    goods.value.specMaterialList
      .flatMap(({ materialList }) => materialList)
      .filter(
        (item) => !isSoldOut(item.actualVirtualAvailableStockNum) && hasId(chosenMaterialIds.value, item.storeMpId),
      )
      .map(({ storeMpId }) => storeMpId),
  )
  const parts = computed(() => goods.value.specCombineList.flatMap(({ mpCombineList = [] }) => mpCombineList))
  const isFixed = computed(() => goods.value.combineType === combineTypes.fixed)
  const combineIds = computed(() => {
    const checkedParts = goods.value.spu.checkedCombine ?? []
    const fixedParts = checkedParts.length ? checkedParts : parts.value
    const chosen = isFixed.value
      ? fixedParts
      : parts.value.filter(({ subMpId, stockNum }) => !isSoldOut(stockNum) && hasId(chosenCombineIds.value, subMpId))
    return parts.value.length ? chosen.map(({ subMpId }) => subMpId) : []
  })
  const checkedCombine = computed(() => skuHelpers.getCheckedCombine(goods.value.specCombineList, combineIds.value))
  /** Price of the chosen extras and parts in yuan, which is added to the product's price. */
  const materialPrice = computed(
    () =>
      sum(
        goods.value.specMaterialList
          .flatMap(({ materialList }) => materialList)
          .map(({ storeMpId, chargingPrice }) => (hasId(materialIds.value, storeMpId) ? chargingPrice : 0)),
      ) + (isFixed.value ? 0 : sum(checkedCombine.value.map(({ subAddPrice }) => subAddPrice))),
  )

  const stockNum = computed(() => {
    const stocks = knownStocksOf(parts.value)
    if (!stocks.length || isFixed.value) return sku.value.stockNum ?? 0
    return Math.min(highest(stocks), ...knownStocksOf(checkedCombine.value))
  })
  const limit = computed(() => purchaseLimitOf(sku.value))
  const personalLimit = computed(() => (limit.value?.isPersonal ? limit.value.num : undefined))
  const stepperMin = computed(() => (limit.value ? Math.min(1, limit.value.num) : Number(settings.stepperMin ?? 1)))
  const stepperMax = computed(() => {
    const { isSeries, specCombinationList } = goods.value
    // Uses the highest stock of all variants as the limit until a variant is chosen, since the shopper may choose the
    // number of pieces first.
    const isVariantMissing = isSeries && !chosenSku.value
    const stock = isVariantMissing ? highest(specCombinationList.map(({ stockNum }) => stockNum ?? 0)) : stockNum.value
    return Math.max(
      0,
      Math.min(limitOrInfinity(stock), Number(settings.stepperMax ?? 99999), personalLimit.value ?? Infinity),
    )
  })
  const stepperExtraText = computed(() =>
    personalLimit.value === undefined ? settings.stepperExtraText : `个人限购${personalLimit.value}件`,
  )
  const btnDisabled = computed(() => {
    const { hermesType } = sku.value
    return personalLimit.value === 0 && hermesType !== HermesType.bargain && hermesType !== HermesType.trial
  })
  const goodsCount = computed(() => Math.min(wantedCount.value || 1, stepperMax.value))

  function selectSpecs(codes: string[]) {
    wantedCount.value = goodsCount.value // keeps the number of pieces that the sheet shows now
    chosenSpecs.value = codes
  }

  const btnOptions = computed<SkuButton[]>(() => {
    const { isSeries, spu, specCombineList } = goods.value
    const { hermesType, canAddCart } = sku.value
    const context = promotionForVariant(sku.value, settings.hermes)
    if (settings.type === 'confirm') return ['confirm']
    if (settings.type === 'select') return ['reset', 'confirm']
    if (settings.type === 'detailCart') return ['cart']
    // Leaves out the cart button for goods that are paid with points, since the cart would sell them for money.
    if (specCombineList.length) return isPoints.value ? ['buy'] : ['cart', 'buy']
    // Treats a missing stock as 1, so that the product doesn't count as sold out before it has loaded.
    if ((!isSeries || chosenSku.value) && (sku.value.stockNum ?? 1) <= 0) return ['notice']
    if (isPoints.value) return ['buy']
    if (hermesType === HermesType.groupBuy) return context?.hermesId ? ['confirm'] : ['oneCollage', 'initiateCollage']
    if ((hermesType === HermesType.bargain || hermesType === HermesType.trial) && context?.hermesId) return ['confirm']
    if (spu.hermesStatus === hermesStatuses.announced && Number(context?.hermesType) === HermesType.communityGroup)
      return ['cart']
    return (canAddCart ?? settings.canAddCart) ? ['cart', 'buy'] : ['buy']
  })

  /**
   * Message that asks for a choice that is still missing, or says that a set with fixed parts is sold out. Empty if
   * nothing is wrong.
   */
  const errorMessage = computed(() => {
    const { specList, specCombineList } = goods.value
    const missingSpec = specList.find((_, index) => !specsS.value[index])
    if (missingSpec) return `请选择${missingSpec.title}~`
    if (isFixed.value) return specCombineList.length && stockNum.value <= 0 ? '该组合商品暂无库存' : ''
    const incompleteGroup = specCombineList.find(
      ({ selectNum, mpCombineList = [] }) =>
        !!selectNum && mpCombineList.filter(({ subMpId }) => hasId(combineIds.value, subMpId)).length !== selectNum,
    )
    return incompleteGroup ? `请选择${incompleteGroup.groupName ?? ''}（必选${incompleteGroup.selectNum}件）~` : ''
  })

  /**
   * `[lowest, highest]` price of the variants, or one number if all cost the same. `undefined` if a variant is chosen,
   * if there are no variants, or if the product is paid with points.
   */
  const priceRange = computed(() => {
    const { isSeries, specCombinationList } = goods.value
    if (!isSeries || chosenSku.value || isPoints.value || !specCombinationList.length) return
    const prices = specCombinationList.map(
      ({ hermesPrice, salePriceWithTax }) => hermesPrice ?? salePriceWithTax ?? NaN,
    )
    const [lowest, highest] = [Math.min(...prices), Math.max(...prices)]
    return Object.is(lowest, highest) ? lowest : ([lowest, highest] as const)
  })

  const businessType = computed(() => (isPoints.value ? businessTypes.points : goods.value.businessType))

  return {
    isPoints,
    resetChoices,
    specsS,
    selectSpecs,
    current,
    chosenSku,
    sku,
    materialIds,
    selectMaterials: (ids: Id[]) => void (chosenMaterialIds.value = ids),
    combineIds,
    selectCombine: (ids: Id[]) => void (chosenCombineIds.value = ids),
    checkedCombine,
    materialPrice,
    stockNum,
    goodsCount,
    changeStepper: (count: number) => void (wantedCount.value = count),
    stepperMin,
    stepperMax,
    stepperExtraText,
    btnDisabled,
    btnOptions,
    errorMessage,
    priceRange,
    businessType,
  }
}
