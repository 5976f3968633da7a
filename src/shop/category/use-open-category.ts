import type { Category } from '@/api/category'
import { CmsPageType } from '@/api/codes/page'
import { SearchPageType } from '@/api/codes/search'
import type { Id } from '@/api/types'
import { useRouter } from '@/kit/pages'

/** Returns a function that opens the goods of a category. `storeId` limits them to one store. */
export function useOpenCategory(): (category: Category, shop: { storeId?: Id; pageType?: number }) => void {
  const router = useRouter()
  return ({ id }, { storeId, pageType }) =>
    void router.push({
      name: 'SearchResult',
      params: {
        navCategoryIds: id,
        storeId: storeId || undefined,
        pageType: pageType === CmsPageType.pointsMall ? SearchPageType.points : SearchPageType.category,
      },
    })
}
