/*
 * Derives places with names and addresses from a grid of cells, 0.002 degrees on each side,
 * instead of storing them. Row and column of a cell are the keys for its position, name, kind and
 * street number, so a cell holds at most one place. A search scans the cells around a point, and
 * `isCalled` then tests a single result against a keyword.
 */
import { luck, luckyNumber, luckyOf } from './luck'
import { distance, placeAt, placeText, type Place } from './regions'

export interface MapPoint {
  id: string
  title: string
  address: string
  latitude: number
  longitude: number
  place: Place
}

/** In degrees, some 220 m: a block of houses. */
const block = 0.002

const roads =
  '人民路 解放路 中山路 建设路 和平路 新华路 文化路 学府路 滨江路 科技路 长江路 黄河路 民生路 香樟路 梧桐路 春晖路'.split(
    ' ',
  )
const names = '阳光 锦绣 翠湖 金桂 江南 云栖 星河 万和 朝阳 紫藤 银杏 安康 望江 和润'.split(' ')
/** Each kind of place, with other words that people look for. */
const kinds = [
  ['花园', '小区 住宅'],
  ['家园', '小区 住宅'],
  ['公寓', '小区 住宅'],
  ['大厦', '写字楼 办公'],
  ['广场', '商场 购物'],
  ['超市', '便利店 购物'],
  ['实验小学', '学校'],
  ['中学', '学校'],
  ['社区医院', '医院 诊所'],
  ['公园', '绿地'],
  ['大酒店', '酒店 宾馆'],
  ['地铁站', '地铁'],
  ['咖啡馆', '咖啡'],
  ['菜市场', '买菜 市场'],
]

/**
 * Cells share a road in groups of 4 rows by 6 columns: rows 15612 to 15615 all give 3903, and
 * columns 60732 to 60737 give 10122.
 */
const roadAt = (row: number, column: number) => luckyOf(roads, 'road', Math.floor(row / 4), Math.floor(column / 6))

export function streetAddress(latitude: number, longitude: number) {
  const [row, column] = [Math.floor(latitude / block), Math.floor(longitude / block)]
  return `${roadAt(row, column)}${luckyNumber(1, 999, 'number', row, column)}号`
}

/** The places within some km of a point, the nearest first; the same ones for everybody. */
export function placesAround(latitude: number, longitude: number, radius = 1): MapPoint[] {
  // Cells get narrower from east to west away from the equator, so the divisor is less than their
  // height of 0.22 km. A radius of 1 gives 7 cells on each side, 15 by 15 in all.
  const reach = Math.ceil(radius / 0.15)
  const [middleRow, middleColumn] = [Math.floor(latitude / block), Math.floor(longitude / block)]
  const place = placeAt(latitude, longitude)
  const found: (MapPoint & { away: number })[] = []
  for (let row = middleRow - reach; row <= middleRow + reach; row++)
    for (let column = middleColumn - reach; column <= middleColumn + reach; column++) {
      const point = {
        latitude: Number(((row + luck('north', row, column)) * block).toFixed(6)),
        longitude: Number(((column + luck('east', row, column)) * block).toFixed(6)),
      }
      const away = distance(point, { latitude, longitude })
      if (away > radius || luck('empty', row, column) < 0.2) continue
      const title = luckyOf(names, 'name', row, column) + luckyOf(kinds, 'kind', row, column)[0]
      const street = streetAddress(point.latitude, point.longitude)
      const address = placeText(place) + street
      found.push({ id: `${row}${column}`, title, address, place, away, ...point })
    }
  return found.toSorted((a, b) => a.away - b.away)
}

/**
 * The last test looks for the words inside the keyword, not the other way round: “办公楼” contains
 * “办公” and so finds each “大厦”.
 */
export const isCalled = ({ title, address }: MapPoint, keyword: string) =>
  title.includes(keyword) ||
  address.includes(keyword) ||
  kinds.some(([kind, words]) => title.endsWith(kind) && words.split(' ').some((word) => keyword.includes(word)))
