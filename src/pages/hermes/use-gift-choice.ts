import { computed, ref } from 'vue'
import {
  getCartExchangeList,
  getCartGiftList,
  updateGiftCard,
  type CartGiftChoice,
  type HermesGiftGoods,
} from '@/api/cart'
import { businessTypes } from '@/api/codes/cart'
import { confirm, useAction, useRecord } from '@/hooks'
import { onOutdated, useRoute, useRouter, type PageParams } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'
import { limitOrInfinity } from '@/utils/limit-or-infinity'
import { hasId } from '@/utils/same-id'

type Group = NonNullable<CartGiftChoice['hermesList']>[number]
type Goods = HermesGiftGoods & { checkedNum?: number; maxNum?: number }
export interface HermesGiftGroup extends Omit<Group, 'giftList' | 'exchangeList'> {
  giftList?: Goods[]
  exchangeList?: Goods[]
  /** Ids of the chosen gifts or add-on goods. */
  checkList: (string | number)[]
}

const quantityLimitsOf = ({
  availableQuantity,
  changeBuyNum,
  changeBuyIndividualLimit,
  changeBuyStoreLimit,
  changeBuyMerchantLimit,
}: HermesGiftGoods) =>
  [
    limitOrInfinity(availableQuantity),
    // Skips limits of 0, which mean that the number isn't limited.
    ...[changeBuyNum, changeBuyIndividualLimit, changeBuyStoreLimit, changeBuyMerchantLimit].filter(Number),
  ].map(Number)

/**
 * Whether the goods have run out. `false` for goods that the shopper has already chosen, so that they can still be
 * deselected.
 */
const hasRunOut = ({ availableQuantity, checked }: HermesGiftGoods) => !limitOrInfinity(availableQuantity) && !checked

/** Returns a key for an offer. `mpId` alone isn't enough, since two promotions may offer the same goods. */
const offerKeyOf = ({ refId, mpId }: HermesGiftGoods) => [refId, mpId].join()

/** Loads the gifts or add-on goods of a promotion in the cart. The returned `save` stores the shopper's choice. */
export function useGiftChoice(list: 'giftList' | 'exchangeList') {
  const { hermesId, storeId, businessType = businessTypes.mall } = useRoute<PageParams['HermesGifts']>().value
  const promotion = { hermesId, storeId, businessType: Number(businessType) }
  const router = useRouter()

  const hermesList = ref<HermesGiftGroup[]>([])
  const loadGroups = list === 'giftList' ? getCartGiftList : getCartExchangeList
  const choice = useRecord(
    async () => {
      const response = await loadGroups({ ...promotion, areaCode: getMapInfo().regionCode })
      if (response.data?.overLimit) {
        await confirm({
          title: '',
          content: response.data.overLimitPrompt,
          confirmText: '确定',
          showCancelButton: false,
        })
        router.back()
        return
      }
      const groups = response.data?.hermesList ?? []
      hermesList.value = groups.map(toGiftGroup)
      const exhausted = groups.flatMap((group) => (group[list] ?? []).filter(hasRunOut))
      return {
        ...response,
        data: response.data && { disableList: [...(response.data.disableList ?? []), ...exhausted] },
      }
    },
    { loads: 'once' },
  )
  // Reloads the goods after the server has refused a choice. The cart may have been changed on another phone, or the
  // goods may have run out.
  onOutdated(choice.reload)

  /** Returns the shopper's choice from before a reload. The number of pieces is reduced to the new limits. */
  function earlierChoiceOf(goods: Goods) {
    for (const { checkList, ...group } of hermesList.value) {
      const earlier = group[list]?.find((one) => offerKeyOf(one) === offerKeyOf(goods))
      if (!earlier) continue
      const checkedNum = Math.min(earlier.checkedNum ?? 1, ...quantityLimitsOf(goods))
      return { checked: checkList.includes(earlier.mpId), checkedNum }
    }
  }

  function toGiftGroup(group: Group): HermesGiftGroup {
    const available = (group[list] ?? []).filter((one) => !hasRunOut(one))
    const goods = available.map((one: Goods) => ({
      ...one,
      checkedNum: one.checkedNum || 1,
      ...earlierChoiceOf(one),
      maxNum: Math.min(...quantityLimitsOf(one)),
    }))
    const giftLineLimit = group.giftLineLimit || undefined // some services send 0 for no limit
    return {
      ...group,
      giftLineLimit,
      [list]: goods,
      checkList: goods.filter(({ checked }) => checked).map(({ mpId }) => mpId),
    }
  }

  const lines = computed(() =>
    hermesList.value.flatMap(({ checkList, ...group }) =>
      (group[list] ?? [])
        .filter(({ mpId }) => hasId(checkList, mpId))
        .map(({ mpId, refId, giftNum, checkedNum }) => ({
          num: (list === 'giftList' ? giftNum : checkedNum) ?? 1,
          refId,
          storeMpId: mpId,
        })),
    ),
  )
  const checkNum = computed(() => lines.value.reduce((sum, { num }) => sum + num, 0))

  /** Saves the choice and closes the page. An empty list removes the earlier choice. */
  const { run: save, isBusy } = useAction(async () => {
    await updateGiftCard({ ...promotion, [list]: lines.value })
    router.back()
  })

  return { choice, hermesList, checkNum, save, isBusy }
}
