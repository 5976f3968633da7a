import type { Id } from '@/api/types'
import { sameId } from '@/utils/same-id'

/**
 * Returns the params for opening a product's page. A variant opens the page of its series, where the variant is then
 * chosen.
 */
export const productParams = (mpId: Id, seriesId?: Id) =>
  seriesId && !sameId(seriesId, mpId) ? { mpId: seriesId, skuId: mpId } : { mpId }
