import type { Id } from '@/api/types'
import { sameId } from '@/utils/same-id'

/**
 * Returns the params for opening a product's page. For a variant, this is the page of the whole product, with the
 * variant already chosen.
 */
export const productParams = (mpId: Id, seriesId?: Id) =>
  seriesId && !sameId(seriesId, mpId) ? { mpId: seriesId, skuId: mpId } : { mpId }
