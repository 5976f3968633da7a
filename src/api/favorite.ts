import { minRequest } from '@/utils/request/min-request'

export interface FavoriteCount {
  articleCount: number
  footStepCount: number
  productCount: number
  storeCount: number
}

export const favoriteCount = () => minRequest.get<FavoriteCount>('/crm-web/frontapi/member/favorite/count/get')
