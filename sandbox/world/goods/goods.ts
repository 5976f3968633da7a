import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { goodsKinds } from '@/api/codes/product'
import { productPictureUrl, type Tone } from '../../pictures/picture-urls'
import { isSingleStoreMode } from '../settings/shop-mode'
import { day, startOfDay } from '../tools/clock'
import { seededRandom } from '../tools/seeded-random'
import { nearbyStores, stores, type Store } from '../store/stores'
import { totalYuan } from '../tools/money'
import {
  productFilms,
  daysToMakeByName,
  specialGoods,
  type IngredientGroup,
  type SetGroup,
  type SpecialGoods,
} from './special-goods'

export interface Category {
  id: number
  name: string
  emoji: string
  tone: Tone
  /** Level of the category: 1 to 3, from the top down. */
  level: number
  /** Id of the category above this one. 0 means that there is none. */
  parent: number
}

export interface Sku {
  id: number
  price: number
  /** Value of each option, in the order of the product's `options`. */
  values: string[]
  picture: string
  isSoldOut?: boolean
}

export interface Product {
  id: number
  name: string
  brand: string
  emoji: string
  tone: Tone
  /** Ids of the product's categories, from the top level down. */
  categoryIds: [number, number, number]
  storeId: number
  options: { id: number; name: string; values: string[] }[]
  /** Variants of the product. A product without options has a single SKU, with the product's own id. */
  skus: Sku[]
  sellingPoints: string[]
  pictures: string[]
  /** Number of pieces sold in the last month. */
  monthlySales: number
  commentNum: number
  /** Percentage of good reviews. */
  goodRate: number
  /** Kind of goods: one of `goodsKinds`. Missing for sets, and for ordinary goods, which are simply delivered. */
  kind?: number
  /** Name of the product for which a picking card can be exchanged. */
  cardFor?: string
  isOffSale?: boolean
  /** Codes of districts in which the product isn't sold. */
  notSoldIn?: number[]
  /** Number of days until the product is ready, if it is made to order. */
  madeWithin?: number
  /** URL of a film that is shown before the pictures. */
  film?: string
  extras?: IngredientGroup[]
  /** Price of the takeaway box for a dish, in yuan. */
  packagePrice?: number
  /** Contents of a set. `isChosen` means that the shopper picks the goods of each group. */
  set?: { isChosen: boolean; groups: SetGroup[] }
}

const categoryTones: Tone[] = [
  'fruit',
  'fresh',
  'snack',
  'drink',
  'clothes',
  'bags',
  'digital',
  'home',
  'beauty',
  'baby',
  'sport',
  'books',
]

const colourCodes: Record<string, string> = {
  白色: 'fafafa',
  米白: 'f5efe2',
  黑色: '34343a',
  曜石黑: '2b2c33',
  灰色: '9a9da5',
  银灰: 'c2c7cf',
  冰川银: 'd9e0e8',
  红色: 'e8453c',
  酒红: '9c2f3f',
  粉色: 'f6a6bb',
  裸色: 'e7bfa8',
  橙色: 'f58a3c',
  黄色: 'f7c948',
  草编黄: 'e3c27c',
  杏色: 'edd3b4',
  燕麦: 'd8c7ae',
  驼色: 'c19a6b',
  原木: 'cfa877',
  棕色: '8f5f3f',
  茶色: '7a5540',
  绿色: '5fb36a',
  墨绿: '2f6650',
  军绿: '6d7a4f',
  蓝色: '4a86e8',
  天蓝: '6fb9f2',
  浅蓝: 'a9cdf2',
  雾蓝: '8ba7c4',
  牛仔蓝: '4d6f9c',
  紫色: '9b7fe0',
}

/** Categories that the nearby stores sell: food and drinks, which shoppers need the same day. */
const nearbyTones = new Set<Tone>(['fruit', 'fresh', 'snack', 'drink'])

export const categories: Category[] = []
export const products: Product[] = []

/**
 * Reads the categories and products from `goods.txt`:
 * - Lines with "#", "##" and "###" begin the categories of the three levels. A category of the lowest level needs an
 *   emoji if it has no products, neither in this file nor in `special-goods.ts`.
 * - All other lines are products: emoji, brand, name, price, options and selling points. Options look like
 *   "颜色:白色,黑色|尺码:S,M,L+10", where "+10" is a surcharge in yuan. A product without options has "-" instead.
 *
 * Ids follow from the order of the products, and carts and orders refer to them. So add new products at the end of
 * their category. Even then, the category's products in `special-goods.ts` get new ids, since they come last.
 */
function readGoods() {
  const file = join(dirname(fileURLToPath(import.meta.url)), 'goods.txt')
  const path: Category[] = []
  const addCategory = (level: number, label: string) => {
    const [name, emoji = ''] = label.split(' ').reverse()
    path.length = level - 1
    const parent = path.at(-1)
    const siblings = categories.filter((category) => category.parent === (parent?.id ?? 0))
    const id = (parent?.id ?? 0) * 100 + siblings.length + (parent ? 1 : 11)
    const tone = parent?.tone ?? categoryTones[siblings.length]
    path.push({ id, name, emoji, tone, level, parent: parent?.id ?? 0 })
    categories.push(path.at(-1)!)
  }
  for (const line of readFileSync(file, 'utf8').trim().split('\n')) {
    const heading = /^(#+) (.+)/.exec(line)
    if (heading) addCategory(heading[1].length, heading[2])
    else addProduct(line, path)
  }
  for (const special of specialGoods) addSpecialProduct(special)
  // A category without an emoji gets the emoji of its first product, or else of its first subcategory.
  for (const category of categories.toReversed())
    category.emoji ||= (
      products.find(({ categoryIds }) => categoryIds.includes(category.id)) ??
      categories.find(({ parent }) => parent === category.id)!
    ).emoji
}

function addProduct(line: string, path: Category[]) {
  const [emoji, brand, name, price, optionText, pointText] = line.split(' ')
  const [top, , third] = path
  const countInCategory = products.filter(({ categoryIds }) => categoryIds[2] === third.id).length
  const id = third.id * 10000 + (countInCategory + 1) * 100
  const options = (optionText === '-' ? [] : optionText.split('|')).map((text, index) => {
    const [label, values] = text.split(':')
    const parsed = values.split(',').map((value) => {
      const [, text, extra = 0] = /^(.+?)(?:\+(\d+))?$/.exec(value)!
      return { text, extra: Number(extra) }
    })
    return { id: index + 1, name: label, values: parsed }
  })
  const combinations = options.reduce<{ text: string; extra: number }[][]>(
    (found, { values }) => found.flatMap((combination) => values.map((value) => [...combination, value])),
    [[]],
  )
  const colourIndex = options.findIndex((option) => option.name === '颜色')
  const firstColour = options[colourIndex]?.values[0].text
  const skus = combinations.map((values, index): Sku => {
    const colour = values[colourIndex]?.text
    // The emoji is drawn in the product's first colour. Only the other colours need a dye.
    const dye = colour && colour !== firstColour ? colourCodes[colour] : ''
    return {
      id: options.length ? id + index + 1 : id,
      price: totalYuan([Number(price), ...values.map(({ extra }) => extra)]),
      values: values.map(({ text }) => text),
      picture: productPictureUrl(emoji, top.tone, 0, dye),
    }
  })
  const sales = Math.floor(20 * 400 ** seededRandom('sales', id))
  const reviews = Math.ceil(sales ** (0.55 + 0.1 * seededRandom('comments', id)))
  const product: Product = {
    id,
    name: `${brand} ${name}`,
    brand,
    emoji,
    tone: top.tone,
    categoryIds: [path[0].id, path[1].id, third.id],
    storeId: stores.find((store) => store.sells.includes(top.name))!.id,
    options: options.map(({ id, name, values }) => ({ id, name, values: values.map(({ text }) => text) })),
    skus,
    sellingPoints: pointText.split(','),
    pictures: ([0, 1, 2, 3] as const).map((view) => productPictureUrl(emoji, top.tone, view)),
    monthlySales: sales,
    commentNum: reviews,
    goodRate: Math.round(100 * (1 - Math.round(reviews * 0.06 * seededRandom('bad', id)) / reviews)),
    film: productFilms[name],
    madeWithin: daysToMakeByName[name],
  }
  products.push(product)
  return product
}

function addSpecialProduct({ category, line, lacks, isSoldOut, ...fields }: SpecialGoods) {
  const third = categories.find(({ name, level }) => level === 3 && name === category)!
  const second = categories.find(({ id }) => id === third.parent)!
  const product = addProduct(line, [categories.find(({ id }) => id === second.parent)!, second, third])
  const skus = product.skus.filter(({ values }) => !lacks?.(values))
  for (const sku of skus) sku.isSoldOut = isSoldOut?.(sku.values)
  Object.assign(product, fields, { skus })
}

readGoods()

/**
 * Whether the product is a card, which is a number with a password. Cards are as good as money, so promotions and
 * coupons don't apply to them.
 */
export const isPrepaidCard = ({ kind }: Pick<Product, 'kind'>) =>
  kind === goodsKinds.giftCard || kind === goodsKinds.pickingCard
export const isServiceProduct = ({ kind }: Product) => kind === goodsKinds.service

/**
 * Returns the time at which the product would be ready if it were ordered today. `undefined` if it isn't made to order.
 */
export const madeToOrderReadyTimeOf = ({ madeWithin }: Product) => madeWithin && startOfDay() + madeWithin * day

/** Whether the product is on sale and simply delivered. Dishes, cards, services, test kits and sets aren't ordinary. */
export const isOrdinaryProduct = ({ kind, set, isOffSale }: Product) => !kind && !set && !isOffSale

function makeNearbyProducts(store: Store): Product[] {
  return products
    .filter((product) => isOrdinaryProduct(product) && nearbyTones.has(product.tone))
    .filter(({ id }) => seededRandom('shelf', store.id, id) < 0.6)
    .map((product) => {
      const idInNearbyStore = (id: number) => store.id * 10 ** 10 + id
      const skus = product.skus.map((sku) => ({ ...sku, id: idInNearbyStore(sku.id) }))
      const monthlySales = Math.ceil(product.monthlySales / 20)
      return { ...product, id: idInNearbyStore(product.id), storeId: store.id, skus, monthlySales }
    })
}

/** Food and drinks from `products` that nearby stores deliver in their city, each with an id of its own. */
export const nearbyProducts = nearbyStores.flatMap(makeNearbyProducts)

const byId = new Map<number, { product: Product; sku?: Sku }>()
for (const product of [...products, ...nearbyProducts]) {
  if (byId.has(product.id)) throw new Error(`"${product.name}" has the id of other goods`)
  byId.set(product.id, { product })
  for (const sku of product.skus) byId.set(sku.id, { product, sku })
}

/**
 * Returns the product with this id. If the id is that of a variant, `sku` is this variant. A product without options
 * shares its id with its only variant.
 */
export const productAndSkuById = (id: unknown) => byId.get(Number(id))

/**
 * Returns the product with this id, but `undefined` for the id of a variant. Reviews, questions and sales belong to the
 * whole product.
 */
export function productById(id: unknown) {
  const product = productAndSkuById(id)?.product
  return product?.id === Number(id) ? product : undefined
}

/**
 * Returns a filter for lists. While the app is the shop of a single store, only goods of the store that the request
 * names are shown.
 */
export const singleStoreFilter =
  ({ storeId: shown }: Record<string, unknown>) =>
  ({ storeId, productId }: { storeId?: number; productId?: number }) =>
    !isSingleStoreMode() || (storeId ?? productAndSkuById(productId)?.product.storeId) === Number(shown)

export function productByName(name: string) {
  const product = products.find((product) => product.name.endsWith(` ${name}`))
  if (!product) throw new Error(`No goods "${name}"`)
  return product
}

export const optionTextOf = (sku: Sku) => sku.values.join(' ')

export const storeProducts = (storeId: number) =>
  [...products, ...nearbyProducts].filter((product) => product.storeId === storeId)
