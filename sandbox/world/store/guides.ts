/*
 * Derives shops and their guides from district codes and seeded draws instead of storing them.
 * Shop ids contain the district code, so a shop can be rebuilt from its id alone, and its guides
 * from the shop. Only the choice of a guide by a member is kept in a table, as ids.
 */
import { productPictureUrl, logoPictureUrl } from '../../pictures/picture-urls'
import { seededInteger, seededPick } from '../tools/seeded-random'
import { placeOfDistrict, regionByCode, regionsUnder, type Region } from '../address/regions'
import { table } from '../tools/table'

/** Shop in which members find a personal shopping guide. Every district has one to three such shops. */
export interface GuideStore {
  id: number
  name: string
  phone: string
  logo: string
  district: Region
}

export interface Guide {
  id: number
  name: string
  phone: string
  headPicUrl: string
  shop: GuideStore
}

const branchNames = ['中心店', '滨江店', '公园店', '学府店', '广场店', '新天地店']

function makeGuideStore(district: Region, index: number): GuideStore {
  // The index takes up the last digit: district 310104 with index 2 gives 3101042, and
  // `guideStoreById` divides by 10 to get the district back. This holds for at most ten shops per
  // district.
  const id = district.code * 10 + index
  // Shops of a district take consecutive names from this start, wrapping round at the end, so they
  // never share one: from start 5, index 1 gives (5 + 1) % 6 = 0.
  const start = seededInteger(0, branchNames.length - 1, 'spot', district.code)
  return {
    id,
    name: `Lumeno生活馆·${district.name.replace(/(?<=..)(新区|区|县|市)$/, '')}${branchNames[(start + index) % branchNames.length]}`,
    phone: `400-800-${seededInteger(1000, 9999, 'shop-phone', id)}`,
    logo: logoPictureUrl('馆', 'brand'),
    district,
  }
}

const guideStoresInDistrict = (district: Region) =>
  Array.from({ length: seededInteger(1, 3, 'guide-shops', district.code) }, (_, index) =>
    makeGuideStore(district, index),
  )

export const guideStoresInCity = (cityCode: unknown) => regionsUnder(cityCode).flatMap(guideStoresInDistrict)

export function guideStoreById(id: unknown) {
  const district = regionByCode(Math.floor(Number(id) / 10))
  // Searching the district's shops also rejects an id whose last digit is beyond the number of
  // shops there.
  return district?.level === 3 ? guideStoresInDistrict(district).find((shop) => shop.id === Number(id)) : undefined
}

export const cityOfGuideStore = ({ district }: GuideStore) => placeOfDistrict(district).city

const surnames = [...'王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗']
const givenNames = '雨桐 子涵 佳怡 思远 晓燕 俊杰 雅静 文博 欣然 志强 若溪 浩然 诗琪 明轩 丽娜 嘉宁'.split(' ')
const avatarEmojis = ['👩‍💼', '👨‍💼', '🧑‍💼', '👩', '👨', '🧑']

export const guidesOf = (shop: GuideStore): Guide[] =>
  Array.from({ length: seededInteger(3, 14, 'guides', shop.id) }, (_, index) => {
    // Two digits are reserved for the guide, enough for the 14 at most: shop 3101042 has guides
    // from 310104201.
    const id = shop.id * 100 + index + 1
    return {
      id,
      name: seededPick(surnames, 'surname', id) + seededPick(givenNames, 'given-name', id),
      phone: `1380000${seededInteger(1000, 9999, 'guide-phone', id)}`,
      headPicUrl: productPictureUrl(
        seededPick(avatarEmojis, 'face', id),
        seededPick(['sport', 'beauty', 'snack', 'baby'], 'tone', id),
        4,
      ),
      shop,
    }
  })

interface GuideBinding {
  memberId: number
  shopId: number
  guideId: number
}

export const guideBindings = table<GuideBinding>('guideBindings', () => [])

export function chosenGuideOf(memberId: number) {
  const binding = guideBindings.find((binding) => binding.memberId === memberId)
  const shop = guideStoreById(binding?.shopId)
  return shop && guidesOf(shop).find(({ id }) => id === binding?.guideId)
}
