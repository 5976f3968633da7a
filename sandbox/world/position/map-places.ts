import { seededRandom, seededPick } from '../tools/seeded-random'
import { distanceInKm, placeAt, placeNameOf, type Place } from '../address/regions'
import { landmarks, streets, rivers, type MapLine } from './shanghai'

interface Coordinates {
  latitude: number
  longitude: number
}

export interface MapPoint extends Coordinates {
  id: string
  title: string
  kind: string
  address: string
  place: Place
  /** Whether the place is well known, such as a museum. Only Shanghai has such places. */
  isLandmark?: boolean
}

/** Kinds of places, with further words by which shoppers find them. */
const kinds: Record<string, string> = {
  花园: '小区 住宅',
  家园: '小区 住宅',
  公寓: '小区 住宅',
  大厦: '写字楼 办公',
  广场: '商场 购物',
  超市: '便利店 购物',
  实验小学: '学校',
  中学: '学校',
  社区医院: '医院 诊所',
  公园: '绿地',
  大酒店: '酒店 宾馆',
  地铁站: '地铁',
  咖啡馆: '咖啡',
  菜市场: '买菜 市场',
}
const names =
  '阳光 锦绣 翠湖 金桂 江南 云栖 星河 万和 朝阳 紫藤 银杏 安康 望江 和润 明珠 海棠 丽景 书香 长乐 福临'.split(' ')

/*
 * The sandbox's map is a grid of blocks some 220 m wide, turned by 20° like the streets of Shanghai. Every fourth line
 * of the grid is a street with a name. The middle of Shanghai has its real streets instead.
 */
const block = 0.002
const gridAngle = (20 * Math.PI) / 180
/** Length of a degree of longitude in Shanghai, as a fraction of a degree of latitude. */
const narrowing = 0.855

export function toGridPosition(latitude: number, longitude: number): [column: number, row: number] {
  const [x, y] = [(longitude * narrowing) / block, latitude / block]
  return [x * Math.cos(gridAngle) + y * Math.sin(gridAngle), y * Math.cos(gridAngle) - x * Math.sin(gridAngle)]
}
export function fromGridPosition(column: number, row: number): [latitude: number, longitude: number] {
  const x = column * Math.cos(gridAngle) - row * Math.sin(gridAngle)
  const y = column * Math.sin(gridAngle) + row * Math.cos(gridAngle)
  return [y * block, (x * block) / narrowing]
}

export const blocksPerStreet = 4
const rowStreets = '人民路 解放路 建设路 和平路 新华路 长江路 民生路 春晖路'.split(' ')
const columnStreets = '中山路 文化路 学府路 滨江路 科技路 黄河路 香樟路 梧桐路'.split(' ')
/**
 * Returns the name of one of the streets that form the grid of the sandbox's map, by its direction and number.
 * Neighbouring streets have different names.
 */
export const gridStreetName = (isRow: boolean, streetNumber: number, section = 0) =>
  (isRow ? rowStreets : columnStreets)[(((streetNumber * 3 + section * 5) % 8) + 8) % 8]

export const isInMiddleOfShanghai = (latitude: number, longitude: number) =>
  latitude > 31.203 && latitude < 31.256 && longitude > 121.443 && longitude < 121.534

const metresPerDegree = 111_200

/**
 * Returns how many metres a point lies from a line (`away`), and how many metres from the start of the line its nearest
 * point is (`along`).
 */
function distancesToAndAlongLine({ points }: MapLine, latitude: number, longitude: number) {
  let away = Infinity
  let along = 0
  let length = 0
  for (let index = 1; index < points.length; index++) {
    const [[south, west], [north, east]] = [points[index - 1], points[index]]
    const [x, y] = [(east - west) * narrowing, north - south]
    const [dx, dy] = [(longitude - west) * narrowing, latitude - south]
    const size = x * x + y * y
    const part = Math.min(Math.max((dx * x + dy * y) / size, 0), 1)
    const found = Math.hypot(dx - part * x, dy - part * y) * metresPerDegree
    const whole = Math.sqrt(size) * metresPerDegree
    if (found < away) [away, along] = [found, length + part * whole]
    length += whole
  }
  return { away, along }
}

const isInWater = (latitude: number, longitude: number) =>
  rivers.some((water) => distancesToAndAlongLine(water, latitude, longitude).away < water.width / 2 + 20)

const houseStreets = streets.filter(({ name }) => !name.includes('高架'))

function nearestStreet(latitude: number, longitude: number) {
  const measured = houseStreets.map(({ name, ...line }) => ({
    name,
    ...distancesToAndAlongLine({ name, ...line }, latitude, longitude),
  }))
  return measured.reduce((nearest, street) => (street.away < nearest.away ? street : nearest))
}

export function streetAddressAt(latitude: number, longitude: number) {
  if (isInMiddleOfShanghai(latitude, longitude)) {
    const { name, along } = nearestStreet(latitude, longitude)
    return `${name}${Math.floor(along / 4) + 1}号`
  }
  const lines = toGridPosition(latitude, longitude).map((position) => position / blocksPerStreet)
  const [column, row] = lines.map(Math.round)
  const isRow = Math.abs(lines[1] - row) < Math.abs(lines[0] - column)
  const along = Math.abs(lines[isRow ? 0 : 1]) % 10
  return `${gridStreetName(isRow, isRow ? row : column)}${Math.floor(along * 200) + 1}号`
}

function makeMapPoint(id: string, title: string, kind: string, latitude: number, longitude: number): MapPoint {
  const place = placeAt(latitude, longitude)
  const address = placeNameOf(place) + streetAddressAt(latitude, longitude)
  return {
    id,
    title,
    kind,
    address,
    latitude: Number(latitude.toFixed(6)),
    longitude: Number(longitude.toFixed(6)),
    place,
  }
}

/**
 * Creates the ordinary places in the middle of Shanghai, such as houses, schools and shops, on both sides of the
 * streets.
 */
function makeOrdinaryPlacesInShanghai(): MapPoint[] {
  const titles = names
    .flatMap((name) => Object.keys(kinds).map((kind) => ({ name, kind })))
    .filter(({ kind }) => kind !== '地铁站')
    .toSorted((a, b) => seededRandom('title', a.name, a.kind) - seededRandom('title', b.name, b.kind))
  const houses: MapPoint[] = []
  for (const { name: street, points, width } of houseStreets)
    for (let index = 1; index < points.length; index++) {
      const [[south, west], [north, east]] = [points[index - 1], points[index]]
      const [x, y] = [(east - west) * narrowing, north - south]
      const length = Math.hypot(x, y)
      for (let along = 0.0011; along < length; along += 0.0029) {
        const side = seededRandom(street, index, along) < 0.5 ? -1 : 1
        const away = (side * (width / 2 + 45)) / metresPerDegree
        const latitude = south + (y * along + x * away) / length
        const longitude = west + (x * along - y * away) / length / narrowing
        const isFree = ![...houses, ...landmarkPoints].some(
          (other) => distanceInKm(other, { latitude, longitude }) < 0.13,
        )
        if (!isFree || !isInMiddleOfShanghai(latitude, longitude) || isInWater(latitude, longitude)) continue
        const title = titles.pop()
        if (title)
          houses.push(makeMapPoint(`h${houses.length}`, title.name + title.kind, title.kind, latitude, longitude))
      }
    }
  return houses
}

const landmarkPoints = landmarks.map(({ title, kind, point }, index): MapPoint => ({
  ...makeMapPoint(`s${index}`, title, kind, ...point),
  isLandmark: true,
}))
export const placesInShanghai = [...landmarkPoints, ...makeOrdinaryPlacesInShanghai()]

/**
 * Returns the position of the place in a block of the map's grid. One block in five is empty and gives `undefined`, as
 * do water and the middle of Shanghai.
 */
function placeCoordinatesInBlock(column: number, row: number) {
  const randomOffset = (key: string) => 0.15 + seededRandom(key, row, column) * 0.7
  const [latitude, longitude] = fromGridPosition(column + randomOffset('east'), row + randomOffset('north'))
  const isEmpty = seededRandom('empty', row, column) < 0.2 || isInMiddleOfShanghai(latitude, longitude)
  return isEmpty || isInWater(latitude, longitude) ? undefined : { latitude, longitude }
}

function makeMapPointInBlock(column: number, row: number, { latitude, longitude }: Coordinates): MapPoint {
  const kind = seededPick(Object.keys(kinds), 'kind', row, column)
  return makeMapPoint(`${row}_${column}`, seededPick(names, 'name', row, column) + kind, kind, latitude, longitude)
}

/** Returns the places within `radius` km, nearest first. The same point always gives the same places. */
export function placesAround(latitude: number, longitude: number, radius = 1): MapPoint[] {
  const [middleColumn, middleRow] = toGridPosition(latitude, longitude).map(Math.floor)
  const reach = Math.ceil(radius / 0.22) + 1
  const distanceTo = (spot: Coordinates) => distanceInKm(spot, { latitude, longitude })
  const found = placesInShanghai.filter((place) => distanceTo(place) <= radius)
  for (let row = middleRow - reach; row <= middleRow + reach; row++)
    for (let column = middleColumn - reach; column <= middleColumn + reach; column++) {
      const spot = placeCoordinatesInBlock(column, row)
      if (spot && distanceTo(spot) <= radius) found.push(makeMapPointInBlock(column, row, spot))
    }
  return found.toSorted((a, b) => distanceTo(a) - distanceTo(b))
}

export const matchesKeyword = ({ title, address, kind }: MapPoint, keyword: string) =>
  title.includes(keyword) ||
  address.includes(keyword) ||
  !!kinds[kind]?.split(' ').some((word) => keyword.includes(word))
