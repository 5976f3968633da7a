/*
 * Combines the refs of `useProduct` into one computed record that follows their changes.
 */
import { computed } from 'vue'
import type { ShownRecord } from '@/hooks'
import type { useProduct } from './use-product'

/** A product as `mRecord` draws it. */
export const shownProduct = (
  { productInfo, refusal, state }: ReturnType<typeof useProduct>,
  reload: () => Promise<void>,
) =>
  computed((): ShownRecord<object> => {
    const { productVO: data } = productInfo.value
    // A product that is gone has finished loading, so it counts as ready, with `data` undefined.
    return { data, state: state.value === 'gone' ? 'ready' : state.value, refusal: refusal.value, reload }
  })
