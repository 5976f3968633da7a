import { SearchPageType } from '@/api/codes/search'
import type { Id } from '@/api/types'
import { useRouter } from '@/kit/pages'

interface SearchScope {
  pageType: number
  placeholder?: string
  storeId?: Id
  promotionId?: Id
  groupId?: Id
  hermesId?: Id
  /** Code of the captain's group to which the shopper was invited. */
  hermesOrderCode?: string
}

/** Returns functions that open the results for a keyword. The page of results depends on `pageType`. */
export function useSearchActions({ pageType, placeholder = '请输入商品名称', ...scope }: SearchScope) {
  const { storeId, promotionId, groupId, hermesId, hermesOrderCode } = scope
  const router = useRouter()
  const isCommunity = pageType === SearchPageType.community
  const isGroup = pageType === SearchPageType.groupWord || pageType === SearchPageType.groups
  const scopeParams: Record<number, object> = {
    [SearchPageType.storeWord]: { storeId },
    [SearchPageType.promotion]: { promotionId, groupId },
    [SearchPageType.groupWord]: { hermesId, hermesOrderCode },
    [SearchPageType.groups]: { hermesId },
  }

  function openResults(keyword: string) {
    const params = { keyword, placeholder }
    if (isCommunity) return void router.push({ name: 'CommunitySearchResult', params })
    void router.replace({
      name: isGroup ? 'CommunityGrouponSearchResult' : 'SearchResult',
      params: { ...params, pageType, ...scopeParams[pageType] },
    })
  }

  return {
    pageType,
    placeholder,
    /** Searches for a text. In searches for products, an empty field searches for its placeholder. */
    submit: (text: string) => openResults(text.trim() || (isCommunity || isGroup ? '' : placeholder)),
    /**
     * Searches for a keyword that the shopper has tapped, such as a suggestion or an earlier search. On pages of the
     * type `activity`, it searches for neighbours' purchases.
     */
    searchForKeyword(keyword: string) {
      if (pageType !== SearchPageType.activity) openResults(keyword)
      else void router.push({ name: 'CommunityGrouponSearchResult', params: { keyword, placeholder } })
    },
  }
}
