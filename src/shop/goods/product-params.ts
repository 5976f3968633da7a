import type { Id } from '@/api/types'
import { sameId } from '@/utils/same-id'

/** With what a tapped product's page opens: that of its series, if it is a variant, which is chosen there. */
export const productParams = (mpId: Id, seriesId?: Id) =>
  seriesId && !sameId(seriesId, mpId) ? { mpId: seriesId, skuId: mpId } : { mpId }
