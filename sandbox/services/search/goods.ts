import type { AdInfo, SearchResult, SortOption } from '@/api/search'
import { listOf, pageOf, services } from '../../service'
import {
  adverts,
  categories,
  goodsOf,
  hotWords,
  pointsPriceOf,
  products,
  storeProducts,
  type Product,
} from '../../world'
import { goodsRow } from '../product/info'

const sortByList: SortOption[] = [
  { sortTypeCode: '10', sortTypeShort: '综合', sortTypeDesc: '综合排序' },
  { sortTypeCode: '14', sortTypeShort: '价格升序', sortTypeDesc: '价格从低到高' },
  { sortTypeCode: '13', sortTypeShort: '价格降序', sortTypeDesc: '价格从高到低' },
]

const bySales = (a: Product, b: Product) => b.monthlySales - a.monthlySales
const sortings: Record<string, (a: Product, b: Product) => number> = {
  '13': (a, b) => b.skus[0].price - a.skus[0].price,
  '14': (a, b) => a.skus[0].price - b.skus[0].price,
  '15': bySales,
  volume4sale_desc: bySales,
}

/** The default is the order of the shelf. */
export const sortGoods = (goods: Product[], sortType: unknown) =>
  sortings[String(sortType)] ? goods.toSorted(sortings[String(sortType)]) : goods

const wordsOf = ({ name, categoryIds, sellingPoints }: Product) =>
  [name, ...sellingPoints, ...categories.filter(({ id }) => categoryIds.includes(id)).map(({ name }) => name)]
    .join(' ')
    .toLowerCase()

/** Every word of the keyword stands somewhere in the goods' texts. */
export function findGoods(asked: Record<string, any>) {
  const { keyword = '', navCategoryIds, storeId, mpIds, sortType, is_point_mp: forPoints } = asked
  const words = String(keyword).toLowerCase().split(/\s+/).filter(Boolean)
  const inCategories = listOf(navCategoryIds).map(Number)
  const wanted = listOf(mpIds).map(Number)
  const found = (storeId ? storeProducts(Number(storeId)) : products).filter((product) => {
    if (inCategories.length && !product.categoryIds.some((id) => inCategories.includes(id))) return false
    if (wanted.length && !wanted.includes(product.id)) return false
    if (Number(forPoints) && !pointsPriceOf(product)) return false
    const text = words.length ? wordsOf(product) : ''
    return words.every((word) => text.includes(word))
  })
  return sortGoods(found, sortType)
}

/** Goods from the shelves of those that the shopper looks at, then what sells best. */
function recommended(asked: Record<string, any>) {
  const seen = listOf(asked.mpIds).flatMap((id) => goodsOf(id)?.product ?? [])
  const likeness = ({ categoryIds }: Product) =>
    Math.max(0, ...seen.map((product) => categoryIds.filter((id) => product.categoryIds.includes(id)).length))
  return findGoods({ is_point_mp: asked.is_point_mp })
    .filter((product) => !seen.includes(product))
    .toSorted((a, b) => likeness(b) - likeness(a) || bySales(a, b))
}

export default services({
  'GET /search/frontapi/search/list': ({ query }): SearchResult => {
    const { rows, total } = pageOf(findGoods(query), query)
    const suggestions = total ? undefined : products.toSorted(bySales).slice(0, 10).map(goodsRow)
    return { productList: rows.map(goodsRow), totalCount: total, sortByList, zeroRecommendResult: suggestions }
  },
  'GET /search/frontapi/hotWord/list': () => ({
    searchHotWordList: hotWords.map((keyword) => ({ keyword })),
  }),
  'GET /search/rest/searchHotWord': () => hotWords.map((name) => ({ name, linkType: 1 })),
  'GET /search/frontapi/recommend/mp/list': ({ query }) => {
    const { rows, total } = pageOf(recommended(query), query)
    return { dataList: rows.map(goodsRow), totalCount: total }
  },

  'GET /search/ad/search': ({ query }): { adInfos: AdInfo[] } => {
    const isAsked = (wanted: unknown, value?: number) => (wanted ? Number(wanted) === value : !value)
    const found = adverts.filter(
      ({ space, id, categoryId }) =>
        space === Number(query.space) && isAsked(query.id, id) && isAsked(query.categoryId, categoryId),
    )
    return {
      adInfos: found.map(({ style, pictures }) => ({
        style,
        adMaterialList: pictures.map((picture) => ({ type: 1, material_content: { picture } })),
      })),
    }
  },
})
