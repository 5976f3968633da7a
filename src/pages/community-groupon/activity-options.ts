import { HermesType } from '@/api/hermes-type'

export const hotOption = [
  { text: '最热', value: 0 },
  { text: '最新', value: 1 },
]
export const activeOption = [
  { text: '全部活动', value: null },
  { text: '仅看自提团', value: HermesType.communityPickup },
  { text: '仅看快递团', value: HermesType.communityDelivery },
]
