/*
 * Draws a square map tile of Shanghai as an SVG, or returns `undefined` for a tile number out of
 * range. `drawMapTile` first makes a view, which carries the conversions and the scale to every
 * other step. Streets, lanes and houses are worked out in grid positions or coordinates, turned
 * into pixels of the tile and joined to paths. Labels come last and compete by rank. No state is
 * kept between calls, and random choices are seeded by position or name instead of by tile,
 * because neighbouring tiles must fit together at their shared edge.
 */
import {
  blocksPerStreet,
  fromGridPosition,
  isInMiddleOfShanghai,
  seededRandom,
  placesAround,
  placesInShanghai,
  gridStreetName,
  toGridPosition,
  type MapPoint,
} from '../world'
import { parks, streets, rivers, type MapLine } from '../world/position/shanghai'
import { escapeXml, makeSvg, systemFontAttribute } from './svg'

const size = 256
/**
 * Width in px of the strip around a tile from which names can reach into the tile. They are considered, too, so that
 * neighbouring tiles draw the same names.
 */
const margin = 240

type Pixel = [x: number, y: number]
type LatLng = [latitude: number, longitude: number]

/**
 * Returns functions that convert between coordinates and the pixels of a tile. Tiles are numbered as on other web maps:
 * at zoom level z, the world has 2^z columns and rows.
 */
function tileViewOf(z: number, column: number, row: number) {
  // Width of the whole world in px, at zoom level 14 for example 256 * 16384 = 4,194,304.
  // Subtracting `column * size` and `row * size` below moves the origin to the tile's upper left
  // corner, so pixels outside the tile are negative or above 256.
  const world = size * 2 ** z
  const toPixel = ([latitude, longitude]: LatLng): Pixel => {
    // Web Mercator: 0 at the equator, which lands in the middle of the world's height, and π at
    // about 85.05° north, which lands at its upper edge.
    const north = Math.asinh(Math.tan((latitude * Math.PI) / 180))
    return [((longitude + 180) / 360) * world - column * size, ((1 - north / Math.PI) / 2) * world - row * size]
  }
  // Exact inverse of `toPixel`. Both must change together, since streets are searched for with one
  // and drawn with the other.
  const toPoint = ([x, y]: Pixel): LatLng => {
    const north = Math.PI * (1 - (2 * (y + row * size)) / world)
    return [(Math.atan(Math.sinh(north)) * 180) / Math.PI, ((x + column * size) / world) * 360 - 180]
  }
  const middle = toPoint([size / 2, size / 2])
  // Pixels per metre. Mercator stretches the map away from the equator, hence the cosine of the
  // latitude. At zoom level 14 and 31.2° north this gives about 0.122. The value at the tile's
  // middle serves for the whole tile.
  const metre = world / (40_075_000 * Math.cos((middle[0] * Math.PI) / 180))
  return { z, toPixel, toPoint, middle, metre }
}
type View = ReturnType<typeof tileViewOf>

/**
 * Compares the bounding box of the line, not its points, so a street that crosses the tile with
 * both ends far outside is kept. Some lines that merely pass a corner are kept as well. A line
 * without points is dropped, as its maximum is -Infinity.
 */
const isLineNearTile = (line: Pixel[], room = margin) => {
  const [xs, ys] = [line.map(([x]) => x), line.map(([, y]) => y)]
  const isWithinMargin = (values: number[]) => Math.max(...values) > -room && Math.min(...values) < size + room
  return isWithinMargin(xs) && isWithinMargin(ys)
}
const toSvgPath = (line: Pixel[]) =>
  `M${line.map((pixel) => pixel.map((value) => value.toFixed(1)).join(' ')).join('L')}`

/** Returns a smooth SVG curve through the points of a river. */
function toSvgCurve(line: Pixel[]) {
  // Turns each piece into a cubic Bézier curve whose direction at a point follows the line between
  // that point's two neighbours, so pieces meet without a kink. For x values 0, 60, 120 and 180,
  // the middle piece gets the controls 60 + 120 / 6 = 80 and 120 - 120 / 6 = 100. At the ends of
  // the river, the missing neighbour is replaced by the end point itself.
  const parts = line.slice(1).map((end, index) => {
    const start = line[index]
    const [before, after] = [line[index - 1] ?? start, line[index + 2] ?? end]
    const controls = [
      start.map((from, axis) => from + (end[axis] - before[axis]) / 6),
      end.map((to, axis) => to - (after[axis] - start[axis]) / 6),
    ]
    return `C${[...controls, end]
      .flat()
      .map((value) => value.toFixed(1))
      .join(' ')}`
  })
  return toSvgPath(line.slice(0, 1)) + parts.join('')
}

/** Returns the first and the last column and row of the street blocks on the tile, and up to `room` px around it. */
function blockRangesOf({ toPoint }: View, room: number) {
  const ends = [-room, size + room]
  const corners = ends.flatMap((x) => ends.map((y) => toGridPosition(...toPoint([x, y]))))
  const blockRange = (axis: 0 | 1) => {
    const values = corners.map((corner) => corner[axis])
    return [Math.floor(Math.min(...values)), Math.ceil(Math.max(...values))]
  }
  return { columns: blockRange(0), rows: blockRange(1) }
}

/**
 * Starts at the multiple of `step` at or below `from`, so every tile meets the same values: from 5
 * to 13 in steps of 4 it yields 4, 8 and 12. The first value may lie before the range, which
 * catches pieces that begin outside and reach in.
 */
function* stepsBetween([from, to]: number[], step = 1) {
  for (let value = Math.floor(from / step) * step; value <= to; value += step) yield value
}

function lanesPath(view: View) {
  const { columns, rows } = blockRangesOf(view, 0)
  const lanePath = (...ends: [number, number][]) => toSvgPath(ends.map((end) => view.toPixel(fromGridPosition(...end))))
  return [
    ...[...stepsBetween(columns)].map((column) => lanePath([column, rows[0]], [column, rows[1]])),
    ...[...stepsBetween(rows)].map((row) => lanePath([columns[0], row], [columns[1], row])),
  ].join('')
}

/**
 * Divides each block into 4 by 4 plots with at most one house each. All houses go into a single
 * path, which keeps the SVG short.
 */
function housesPath(view: View) {
  const { columns, rows } = blockRangesOf(view, 0)
  const perBlock = 4
  let drawn = ''
  for (const column of stepsBetween(columns, 1 / perBlock))
    for (const row of stepsBetween(rows, 1 / perBlock)) {
      // The seeds are the plot's position, so a house cut by the edge of a tile has the same shape
      // on the next one. With random numbers from 0 to 1, a side measures 0.1 to 0.18 blocks.
      // After the offset of 0.04 it ends at 0.22 at most, within the plot's 0.25.
      const [width, depth] = ['width', 'depth'].map((side) => 0.1 + seededRandom(side, column, row) * 0.08)
      const [west, south] = [column + 0.04, row + 0.04]
      const corners = [
        [west, south],
        [west + width, south],
        [west + width, south + depth],
        [west, south + depth],
      ].map(([x, y]) => view.toPixel(fromGridPosition(x, y)))
      // Leaves some plots empty. With no room around the tile, houses that merely touch its edge
      // from outside are skipped.
      if (seededRandom('house', column, row) > 0.3 && isLineNearTile(corners, 0)) drawn += `${toSvgPath(corners)}z`
    }
  return drawn
}

interface Street {
  name: string
  width: number
  line: Pixel[]
}

/**
 * Keeps lines in the margin, too, since their names may reach into the tile.
 */
const linesNearTile = ({ toPixel }: View, lines: MapLine[]): Street[] =>
  lines
    .map(({ name, width, points }) => ({ name, width, line: points.map(toPixel) }))
    .filter(({ line }) => isLineNearTile(line))

/**
 * Returns the streets outside the middle of Shanghai. They form a regular grid, and each piece reaches from one
 * crossing to the next.
 */
function gridStreetsOf(view: View): Street[] {
  // Names are drawn from zoom level 14 on, so the margin isn't needed below that.
  const { columns, rows } = blockRangesOf(view, view.z > 13 ? margin : 0)
  // A low zoom level shows only some of the streets.
  const step = blocksPerStreet * 2 ** Math.max(0, 14 - view.z)
  const found: Street[] = []
  const addStreet = (isRow: boolean, row: number, column: number) => {
    const ends = [[column, row], isRow ? [column + step, row] : [column, row + step]].map(([x, y]) =>
      fromGridPosition(x, y),
    )
    // A piece is left out only if both of its ends are in the middle. One that crosses the border
    // stays, so that the grid reaches the streets drawn there.
    if (ends.every((end) => isInMiddleOfShanghai(...end))) return
    const name = gridStreetName(isRow, (isRow ? row : column) / blocksPerStreet)
    found.push({ name, width: 22, line: ends.map(view.toPixel) })
  }
  for (const row of stepsBetween(rows, step))
    for (const column of stepsBetween(columns, step)) {
      addStreet(true, row, column)
      addStreet(false, row, column)
    }
  return found
}

/**
 * A name on the map with the box that it takes up. `x` and `y` are the centre of that box, which
 * isn't where the text of a place is anchored. Between overlapping labels the higher `rank` wins.
 */
interface Label {
  text: string
  rank: number
  x: number
  y: number
  /** Half of the label's width in px. */
  width: number
  /** Half of the label's height in px. */
  height: number
  draw: string
}

const halo = 'stroke="#fff" stroke-opacity=".85" stroke-width="3" stroke-linejoin="round" paint-order="stroke"'

function makeStreetLabels({ name, width, line }: Street): Label[] {
  const text = name.replace('高架路', '高架')
  const length = text.length * 11
  return line.slice(1).flatMap(([x2, y2], index) => {
    const [x1, y1] = line[index]
    // Pieces shorter than one and a half times the name get none: four characters take 44 px and
    // need 66.
    if (Math.hypot(x2 - x1, y2 - y1) < length * 1.5) return []
    const [x, y] = [(x1 + x2) / 2, (y1 + y2) / 2]
    // Steeper than about 63°.
    const isSteep = Math.abs(y2 - y1) > 2 * Math.abs(x2 - x1)
    // The fallback avoids a division by zero on vertical pieces, which count as steep and don't
    // use the angle. The arctangent stays between -90° and 90°, so names are never upside down.
    const angle = (Math.atan((y2 - y1) / (x2 - x1 || 0.01)) * 180) / Math.PI
    // Chinese names of steep streets are written from top to bottom.
    const characters = isSteep
      ? [...text].map((character, characterIndex) => {
          // Spreads the characters 12 px apart around the middle, three of them at -12, 0 and 12.
          // Their x follows the slope of the street.
          const along = (characterIndex - (text.length - 1) / 2) * 12
          return `<tspan x="${(x + (along * (x2 - x1)) / (y2 - y1)).toFixed(1)}" y="${(y + along + 4).toFixed(1)}">${character}</tspan>`
        })
      : [escapeXml(text)]
    const positionAttributes = isSteep
      ? ''
      : ` x="${x.toFixed(1)}" y="${(y + 4).toFixed(1)}" transform="rotate(${angle.toFixed(1)} ${x.toFixed(1)} ${y.toFixed(1)})"`
    // A street 22 wide has rank 1.22. That is above ordinary places and metro stations but below
    // landmarks, which start at 2.
    return {
      text,
      rank: 1 + width / 100,
      x,
      y,
      width: isSteep ? 8 : length / 2,
      height: isSteep ? length / 2 + 4 : 8 + Math.abs(Math.sin((angle * Math.PI) / 180)) * (length / 2),
      draw: `<text font-size="11" fill="#8a7f6d" text-anchor="middle" ${halo}${positionAttributes}>${characters.join('')}</text>`,
    }
  })
}

/**
 * The first matching pattern decides, so the order matters for a kind that fits several. Kinds
 * without a match become grey in `makePlaceLabel`.
 */
const colours: [RegExp, string][] = [
  [/地铁站$/, '#3b7be0'],
  [/公园|景点/, '#3c9a55'],
  [/医院/, '#e0565b'],
  [/学|文化/, '#8a6fd1'],
  [/超市|广场|市场/, '#e08a2e'],
  [/咖啡|酒店/, '#c9773f'],
]

function makePlaceLabel({ toPixel }: View, { title, kind, id, isLandmark, latitude, longitude }: MapPoint): Label {
  const [x, y] = toPixel([latitude, longitude])
  const colour = colours.find(([kinds]) => kinds.test(kind))?.[1] ?? '#7a8699'
  const length = title.length * 11.5
  // The seeded fraction settles ties between places of the same sort, and does so alike on every
  // tile. The dot marks the place itself, and the box reaches from 7 px left of it to 11 px beyond
  // the estimated end of the title.
  return {
    text: title,
    rank: (isLandmark ? 2 : 0) + (kind === '地铁站' ? 0.5 : 0) + seededRandom(id, title) / 10,
    x: x + length / 2 + 2,
    y,
    width: length / 2 + 9,
    height: 10,
    draw: `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="4.5" fill="${colour}" stroke="#fff" stroke-width="1.5"/><text x="${(x + 8).toFixed(1)}" y="${(y + 4).toFixed(1)}" font-size="11.5" fill="#4a4a4a" ${halo}>${escapeXml(title)}</text>`,
  }
}

/**
 * Widths and heights are halves, so boxes with 20 and 30 overlap horizontally if their centres are
 * less than 50 apart.
 */
const doLabelsOverlap = (a: Label, b: Label) =>
  Math.abs(a.x - b.x) < a.width + b.width && Math.abs(a.y - b.y) < a.height + b.height

/**
 * Whether the label overlaps no label of higher rank. Labels that aren't drawn themselves count, too, or else
 * neighbouring tiles could come to different results.
 */
const isClearOfHigherRanks = (label: Label, all: Label[]) =>
  !all.some((other) => other.rank > label.rank && doLabelsOverlap(label, other))

const isLabelInTile = ({ x, y, width, height }: Label) =>
  x + width > 0 && x - width < size && y + height > 0 && y - height < size

function drawLabels(view: View, drawnStreets: Street[]) {
  // Distance in km from the tile's middle to a corner of the area with its margin. At zoom level
  // 15 and 31.2° north, 520 px are about 2.1 km.
  const reach = ((size / 2 + margin) * Math.SQRT2) / view.metre / 1000
  const shown =
    view.z > 14 ? placesAround(...view.middle, reach) : placesInShanghai.filter(({ isLandmark }) => isLandmark)
  const all = [...shown.map((place) => makePlaceLabel(view, place)), ...drawnStreets.flatMap(makeStreetLabels)]
  return all
    .filter((label) => isLabelInTile(label) && isClearOfHigherRanks(label, all))
    .map(({ draw }) => draw)
    .join('')
}

export function drawMapTile(z: number, column: number, row: number): string | undefined {
  // Written as a negation so that NaN, which fails every comparison, is refused as well.
  if (!(z >= 13 && z <= 19 && column >= 0 && column < 2 ** z && row >= 0 && row < 2 ** z)) return undefined
  const view = tileViewOf(z, column, row)
  // Narrow streets come first, so that wide ones lie on top of them at crossings.
  const drawnStreets = [...gridStreetsOf(view), ...linesNearTile(view, streets)].toSorted((a, b) => a.width - b.width)
  // Thin streets would vanish at low zoom levels without the minimum of 1.5 px.
  const strokeWidthOf = (metres: number) => Math.max(metres * 0.8 * view.metre, 1.5)
  const drawStreet = (street: Street, colour: string, more = 0) =>
    `<path d="${toSvgPath(street.line)}" stroke="${colour}" stroke-width="${(strokeWidthOf(street.width) + more).toFixed(1)}"/>`
  const isWideStreet = ({ width }: Street) => width > 31
  // Later entries cover earlier ones. Streets are drawn twice, first all of them 2 px wider in the
  // darker colour, then all in the lighter one. Drawing each street completely before the next
  // would put borders across the crossings. Entries that the zoom level turns off are `false` and
  // are filtered out at the end.
  const content = [
    `<rect width="${size}" height="${size}" fill="#f4f2ec"/>`,
    z > 15 && `<path d="${housesPath(view)}" fill="#e9e5db"/>`,
    z > 13 && `<path d="${lanesPath(view)}" fill="none" stroke="#fff" stroke-width="${strokeWidthOf(9).toFixed(1)}"/>`,
    ...parks
      .map(({ points }) => points.map(view.toPixel))
      .filter((line) => isLineNearTile(line, 8))
      .map(
        (line) =>
          `<path d="${toSvgPath(line)}z" fill="#cfe8c3" stroke="#cfe8c3" stroke-width="6" stroke-linejoin="round"/>`,
      ),
    '<g fill="none" stroke-linecap="round" stroke-linejoin="round">',
    ...linesNearTile(view, rivers).map(
      (water) =>
        `<path d="${toSvgCurve(water.line)}" stroke="#a9d3ee" stroke-width="${Math.max(water.width * view.metre, 2).toFixed(1)}"/>`,
    ),
    ...drawnStreets.map((street) => drawStreet(street, isWideStreet(street) ? '#eec97c' : '#dcd6c8', 2)),
    ...drawnStreets.map((street) => drawStreet(street, isWideStreet(street) ? '#fde7ae' : '#fff')),
    '</g>',
    z > 13 && `<g ${systemFontAttribute}>${drawLabels(view, drawnStreets)}</g>`,
  ]
  return makeSvg(size, size, content.filter(Boolean).join(''))
}
