import { SearchPageType } from '@/api/codes/search'
import type { Id } from '@/api/types'
import { useRouter } from '@/kit/pages'

interface Entry {
  pageType: number
  placeholder?: string
  storeId?: Id
  promotionId?: Id
  groupId?: Id
  hermesId?: Id
  /** The invitation that the shopper follows. */
  hermesOrderCode?: string
}

/** Leads from the search page to the results of its kind. */
export function useSearchEntry({ pageType, placeholder = '请输入商品名称', ...scope }: Entry) {
  const { storeId, promotionId, groupId, hermesId, hermesOrderCode } = scope
  const router = useRouter()
  const isCommunity = pageType === SearchPageType.community
  const isGroup = pageType === SearchPageType.groupWord || pageType === SearchPageType.groups
  const scopes: Record<number, object> = {
    [SearchPageType.storeWord]: { storeId },
    [SearchPageType.promotion]: { promotionId, groupId },
    [SearchPageType.groupWord]: { hermesId, hermesOrderCode },
    [SearchPageType.groups]: { hermesId },
  }

  function search(keyword: string) {
    const params = { keyword, placeholder }
    if (isCommunity) return void router.push({ name: 'CommunitySearchResult', params })
    void router.replace({
      name: isGroup ? 'CommunityGrouponSearchResult' : 'SearchResult',
      params: { ...params, pageType, ...scopes[pageType] },
    })
  }

  return {
    pageType,
    placeholder,
    /** An empty bar searches for its hint, which of goods is a word. */
    submit: (text: string) => search(text.trim() || (isCommunity || isGroup ? '' : placeholder)),
    /** Words that are offered for an activity's goods are those of neighbourhood purchases. */
    choose(keyword: string) {
      if (pageType !== SearchPageType.activity) search(keyword)
      else void router.push({ name: 'CommunityGrouponSearchResult', params: { keyword, placeholder } })
    },
  }
}
