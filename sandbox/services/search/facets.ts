import { HermesType } from '@/api/codes/promotion'
import type { AttributeFacet, SearchResult } from '@/api/search'
import { toList } from '../../service'
import { categoryTree } from '../category'
import {
  categories,
  findGrouponSelling,
  pointsPriceOf,
  promotionOf,
  storeById,
  type Member,
  type Product,
} from '../../world'
import { storeDeliveryCode, priceShownInLists, type SearchQuery } from './find'

const deliveryModes = [
  { code: '10', name: '快递配送', isOf: (product: Product) => !storeById(product.storeId)!.delivery },
  { code: storeDeliveryCode, name: '门店配送', isOf: (product: Product) => !!storeById(product.storeId)!.delivery },
]
const promotionNames: Record<number, string> = {
  [HermesType.discount]: '特惠',
  [HermesType.seckill]: '秒杀',
  [HermesType.preSale]: '预售',
  [HermesType.groupBuy]: '拼团',
}

/**
 * Province from which a product is sent. Shoppers can filter by it, but don't choose it when they buy, unlike colour or
 * size.
 */
const originAttribute = { id: 901, name: '发货地' }
const originProvinceOf = ({ storeId }: Product) => storeById(storeId)!.place.province

/** Makes an id from the name of a brand, since brands have no records here. */
const brandIdOf = (brand: string) => parseInt(Buffer.from(brand).toString('hex').slice(-10), 16)

interface AttributeChoice {
  attributeId: unknown
  attrValueIds: unknown[]
}

function readAttributeChoices(json: unknown): AttributeChoice[] {
  try {
    const { attributeJson } = JSON.parse(String(json || '{}'))
    return (attributeJson ?? []).filter(({ attrValueIds }: AttributeChoice) => attrValueIds?.length)
  } catch {
    return []
  }
}

const optionNames: string[] = []
/** Returns the id of an option, such as colour. Options with the same name share one id, whatever their products. */
function optionIdOf(name: string) {
  if (!optionNames.includes(name)) optionNames.push(name)
  return optionNames.indexOf(name) + 1
}

function matchesAttribute(product: Product, { attributeId, attrValueIds }: AttributeChoice) {
  const values = attrValueIds.map(String)
  if (Number(attributeId) === originAttribute.id) return values.includes(String(originProvinceOf(product).code))
  return product.options.some(
    (option) =>
      optionIdOf(option.name) === Number(attributeId) && option.values.some((value) => values.includes(value)),
  )
}

const isInRange = (range: unknown, amount: () => number | undefined) => {
  if (!range) return true
  const [low, high] = String(range).split(',').map(Number)
  const value = amount() ?? NaN
  return value >= low && value <= high
}

/** Returns the goods that match all choices of the filter. */
export function filterGoods(goods: Product[], query: SearchQuery, member?: Member): Product[] {
  const [modes, promotions, brands] = [query.distributionCodes, query.promotionTypes, query.brandIds].map(toList)
  const attributes = readAttributeChoices(query.shoppingGuideJson)
  return goods.filter(
    (product) =>
      (!modes.length || deliveryModes.some(({ code, isOf }) => modes.includes(code) && isOf(product))) &&
      (!brands.length || brands.includes(String(brandIdOf(product.brand)))) &&
      (!promotions.length ||
        promotions.includes(String(promotionOf(product)?.type)) ||
        (promotions.includes(String(HermesType.communityGroup)) && !!findGrouponSelling(product.id))) &&
      attributes.every((choice) => matchesAttribute(product, choice)) &&
      isInRange(query.priceRange, () => priceShownInLists(product, query, member)) &&
      isInRange(query.pointRange, () => pointsPriceOf(product)?.point),
  )
}

const distinct = <Value>(values: Value[]) => [...new Set(values)]

export const deliveryModesOf = (goods: Product[]) =>
  deliveryModes.filter(({ isOf }) => goods.some(isOf)).map(({ code, name }) => ({ code, name }))

/** Returns the choices by which these goods can be filtered. Each choice matches at least one of them. */
export function facetsOf(goods: Product[]): Partial<SearchResult> {
  const categoryIds = new Set(goods.flatMap((product) => product.categoryIds))
  const origins = distinct(goods.map(originProvinceOf))
  const promotionTypes = distinct(goods.flatMap((product) => promotionOf(product)?.type ?? []))
  return {
    promotionTypeResult: promotionTypes.map((code) => ({ code, title: promotionNames[code] ?? '活动' })),
    brandResult: distinct(goods.map(({ brand }) => brand)).map((name) => ({ id: brandIdOf(name), name })),
    navCategoryTreeResult: categories
      .filter(({ id, level }) => level === 1 && categoryIds.has(id))
      .map((category) => withoutEmptyChildren(categoryTree(category, categoryIds))),
    productAttributeResultList: goods.length
      ? [{ ...originAttribute, attributeValues: origins.map(({ code, name }) => ({ code, value: name })) }]
      : [],
    salesAttributeResult: optionFacets(goods),
  }
}

type Tree = ReturnType<typeof categoryTree>
/** Removes the empty lists of children from the lowest categories. */
const withoutEmptyChildren = ({ children, ...category }: Tree): Tree =>
  children?.length ? { ...category, children: children.map(withoutEmptyChildren) } : category

/**
 * Returns the options by which these goods can be filtered, such as size. An option that only one of several products
 * has is left out.
 */
function optionFacets(goods: Product[]): AttributeFacet[] {
  const names = distinct(goods.flatMap(({ options }) => options.map(({ name }) => name)))
  return names.flatMap((name) => {
    const optionsWithName = goods.flatMap(({ options }) => options.filter((option) => option.name === name))
    const values = distinct(optionsWithName.flatMap((option) => option.values))
    if (goods.length > 1 && optionsWithName.length < 2) return []
    const id = optionIdOf(name)
    return { id, name, attributeValues: values.map((value, index) => ({ code: `${id}-${index}`, value })) }
  })
}
