import { computed } from 'vue'
import type { ProductInfo } from '@/api/product'
import type { ShownRecord } from '@/hooks'
import type { useProduct } from './use-product'

/** Returns the url of a product's main picture. If no picture is marked as such, the first one is used. */
export const mainPictureUrlOf = ({ merchantProdMediaList: media }: ProductInfo): string | undefined =>
  (media?.find(({ isMainPicture }) => isMainPicture === 1) ?? media?.[0])?.pictureUrl

/** Returns the product in the form that the component `mRecord` expects. */
export const useProductRecord = (
  { productInfo, refusal, state }: ReturnType<typeof useProduct>,
  reload: () => Promise<void>,
) =>
  computed((): ShownRecord<object> => {
    const { productVO: data } = productInfo.value
    return { data, state: state.value === 'gone' ? 'ready' : state.value, refusal: refusal.value, reload }
  })
