import type { Id } from '@/api/types'

/** Where the shopper looks for a place; kept in the cache as `city` until one is chosen. */
export interface ChosenCity {
  cityName?: string
  cityCode?: Id
  lat?: number
  lon?: number
}
