/*
 * Holds the choices by which neighbours' purchases are sorted and filtered, each with its label
 * and value.
 */
import { HermesType } from '@/api/codes/promotion'
import { neighbourPurchaseSorts } from '@/api/codes/search'

export const hotOption = [
  { text: '最热', value: neighbourPurchaseSorts.hottest },
  { text: '最新', value: neighbourPurchaseSorts.newest },
]
/**
 * `null` belongs to the choice that shows both kinds.
 */
export const activeOption = [
  { text: '全部活动', value: null },
  { text: '仅看自提团', value: HermesType.communityPickup },
  { text: '仅看快递团', value: HermesType.communityDelivery },
]
