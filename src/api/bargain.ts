import { minRequest } from '@/utils/request/min-request'
import type { CombineChoice, IngredientChoice } from './checkout'
import type { Id, PositionInfo } from './types'

export interface BargainStart {
  hermesId: Id
  /** The chosen SKU, else the product. */
  mpId: Id
  userAddress: PositionInfo
  children?: CombineChoice[]
  ingredientList?: IngredientChoice[]
  areaCode?: Id
}

/** How many bargains for the product reached the lowest price. */
export const getBargainNumSuccess = (data: { mpId: Id }) =>
  minRequest.get<number>('/hermes-web/frontapi/bargain/order/success', data)
/** Answers the id of the bargain. */
export const getAddBargainOrder = (data: BargainStart) =>
  minRequest.post<Id>('/hermes-web/frontapi/bargain/order/add', data)
