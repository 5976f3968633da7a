import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export interface Region {
  code: number
  name: string
  /** First letter of the name in pinyin, by which lists are grouped. */
  abbreviation: string
  /** Level of the region. 1: province, 2: city, 3: district. */
  level: number
  parent: number
  /**
   * Points in the region as [latitude, longitude], in the GCJ-02 coordinates of Chinese maps. Most districts have their
   * middle, and more points if their shape is odd. Most cities have the middle of one district. Other regions have no
   * point.
   */
  points: [number, number][]
}

export const wholeCountryCode = 100000

const pinyin = new Intl.Collator('zh-Hans-CN-u-co-pinyin')
/** First character that a pinyin dictionary lists under each of the `initials`. */
const firstCharacters = [...'阿八嚓哒妸发旮哈讥咔垃妈拏噢妑七呥仨他哇夕丫匝']
const initials = 'ABCDEFGHJKLMNOPQRSTWXYZ'
/**
 * Pinyin initials of characters that are read differently in place names. Example: 重 is usually "zhòng", but 重庆 is
 * "Chóngqìng".
 */
const readings: Record<string, string> = {
  重: 'C',
  长: 'C',
  厦: 'X',
  单: 'S',
  番: 'P',
  曾: 'Z',
  浚: 'X',
  枞: 'Z',
  六: 'L',
}
const knownInitials = new Map(Object.entries(readings))

function pinyinInitialOf(name: string) {
  const character = name[0]
  let initial = knownInitials.get(character)
  if (!initial) {
    const next = firstCharacters.findIndex((first) => pinyin.compare(first, character) > 0)
    initial = initials.at(next < 0 ? -1 : next - 1)!
    knownInitials.set(character, initial)
  }
  return initial
}

/**
 * Reads all regions from `regions.txt`. Each line is a province, or a city with its districts, such as "310100 上海市
 * 01黄浦区@31.223,121.49@31.219,121.464 04徐汇区…".
 * The points of the districts are chosen so that the point nearest to a place mostly belongs to the place's own
 * district.
 */
function readRegions(): Region[] {
  const file = join(dirname(fileURLToPath(import.meta.url)), 'regions.txt')
  return readFileSync(file, 'utf8')
    .trim()
    .split('\n')
    .flatMap((line) => {
      const [codeText, name, ...parts] = line.split(' ')
      const code = Number(codeText)
      const abbreviation = pinyinInitialOf(name)
      if (code % 10000 === 0) return { code, name, abbreviation, level: 1, parent: wholeCountryCode, points: [] }
      const districts = parts.map((part): Region => {
        const [label, ...points] = part.split('@')
        const name = label.slice(2)
        return {
          code: code + Number(label.slice(0, 2)),
          name,
          abbreviation: pinyinInitialOf(name),
          level: 3,
          parent: code,
          points: points.map((point) => point.split(',').map(Number) as [number, number]),
        }
      })
      const middle = districts.find(({ points }) => points.length)?.points.slice(0, 1) ?? []
      const parent = Math.floor(code / 10000) * 10000
      return [{ code, name, abbreviation, level: 2, parent, points: middle }, ...districts]
    })
}

export const regions = readRegions()

const byCode = new Map(regions.map((region) => [region.code, region]))
const byParent = new Map<number, Region[]>()
for (const region of regions) {
  const siblings = byParent.get(region.parent)
  if (siblings) siblings.push(region)
  else byParent.set(region.parent, [region])
}

export const regionByCode = (code: unknown) => byCode.get(Number(code))
export const regionsUnder = (code: unknown) => byParent.get(Number(code)) ?? []

/**
 * Returns the distance in km. The formula treats the ground as flat, which is precise enough for places near each
 * other.
 */
export function distanceInKm(a: { latitude: number; longitude: number }, b: { latitude: number; longitude: number }) {
  const north = (a.latitude - b.latitude) * 111.2
  const east = (a.longitude - b.longitude) * 111.2 * Math.cos((a.latitude * Math.PI) / 180)
  return Math.hypot(north, east)
}

export interface Place {
  province: Region
  city: Region
  district: Region
}

export function placeOfDistrict(district: Region): Place {
  const city = byCode.get(district.parent)!
  return { province: byCode.get(city.parent)!, city, district }
}

/**
 * Returns the names of province, city and district as they begin an address. A name that repeats is written once:
 * Shanghai is both a province and a city.
 */
export const placeNameOf = ({ province, city, district }: Place) =>
  [...new Set([province.name, city.name, district.name])].join('')

const districtPoints = regions
  .filter(({ level }) => level === 3)
  .flatMap((region) => region.points.map(([latitude, longitude]) => ({ region, latitude, longitude })))

/** Returns the place of the district whose point is nearest to these coordinates. */
export function placeAt(latitude: number, longitude: number): Place {
  let [nearest] = districtPoints
  let shortest = Infinity
  for (const point of districtPoints) {
    if (Math.abs(point.latitude - latitude) * 111.2 > shortest) continue
    const distance = distanceInKm({ latitude, longitude }, point)
    if (distance < shortest) [nearest, shortest] = [point, distance]
  }
  return placeOfDistrict(nearest.region)
}
