/*
 * Draws posters, page backgrounds and corner labels as SVGs. `drawPoster` derives a form from the
 * proportions, and the form decides where goods and words go. `mainProductPosition` then yields
 * the centre and the unit of length that pattern, glow, goods and badge share. Words are measured
 * by `textToSvg` before they are placed, since font sizes, pills and centring depend on their
 * width. Colours come from the poster's look, partly through gradients that `drawDefinitions` must
 * put into the same SVG.
 */
import { seededRandom } from '../world/tools/seeded-random'
import { posterLooks, type PosterLook, type Scene } from './picture-urls'
import { textToPath } from './text-to-path'
import { escapeXml, glowGradient, makeGradient, shadeGradient, makeSvg, systemFontAttribute } from './svg'

interface Text {
  /** SVG of the text. Its left end and its baseline are at 0. */
  content: string
  /**
   * Width in px at the size for which the text was drawn, an estimate if it isn't a path.
   */
  width: number
}

/**
 * Prefers outlines. If `textToPath` gives none, the text stays text in a system font. Neither
 * variant sets a fill, so both take the colour of the group around them.
 */
function textToSvg(text: string, size: number): Text {
  const drawn = textToPath(text, size)
  if (drawn) return { content: `<path d="${drawn.path}"/>`, width: drawn.width }
  // Counts characters below U+2000, such as Latin letters and digits, as 0.58 of the size and
  // others as a full square: "满99" at size 100 is 216 wide.
  const width = [...text].reduce((sum, character) => sum + (character < '\u2000' ? 0.58 : 1) * size, 0)
  return {
    content: `<text font-size="${size}" font-weight="800" ${systemFontAttribute}>${escapeXml(text)}</text>`,
    width,
  }
}

/** Returns the wanted font size, or a smaller one if the text would be wider than `room`. */
function fittingFontSize(text: string, size: number, room: number) {
  const { width } = textToSvg(text, size)
  // Width grows in proportion to the size, so one division is enough: a text 600 px wide at size
  // 50 gets size 25 for a room of 300.
  return width > room ? (size * room) / width : size
}

/** Draws the pattern behind the goods. `x` and `y` are the centre of the goods. */
const scenes: Record<Scene, (x: number, y: number, size: number, width: number, height: number) => string> = {
  plain: () => '',
  clear: () => '',
  sun: (x, y, size) =>
    `<circle cx="${x}" cy="${y}" r="${size * 0.72}" fill="#fff" opacity=".32"/><circle cx="${x}" cy="${y}" r="${size * 0.52}" fill="#fff" opacity=".38"/>`,
  // Draws 18 wedges of 10° each, one every 20°, so that rays and gaps are equally wide. They need
  // the gradient "ray" from `drawDefinitions`.
  rays: (x, y, size) => {
    // Lies beyond the end of that gradient on every form, so the outer edges of the wedges are
    // invisible.
    const reach = size * 4
    const pointOnEdge = (turn: number) => `${x + reach * Math.cos(turn)} ${y + reach * Math.sin(turn)}`
    const wedges = Array.from({ length: 18 }, (_, index) => {
      const turn = (index * Math.PI) / 9
      return `M${x} ${y}L${pointOnEdge(turn)}L${pointOnEdge(turn + Math.PI / 18)}Z`
    })
    return `<path d="${wedges.join('')}" fill="url(#ray)"/>`
  },
  // A half circle on top of a column that reaches the lower edge. The wider, fainter arch comes
  // first and shows as a rim: at size 100 it is 68 to each side, the inner one 56.
  arch: (x, y, size, _, height) => {
    const side = size * 0.56
    const drawArch = (by: number, opacity: number) =>
      `<path d="M${x - side - by} ${height}V${y}a${side + by} ${side + by} 0 0 1 ${2 * (side + by)} 0V${height}Z" fill="#fff" opacity="${opacity}"/>`
    return drawArch(size * 0.12, 0.28) + drawArch(0, 0.42)
  },
  // The ellipses have their centres below the lower edge, so only their tops show. At height 300
  // the first one is centred at 336 and rises to 204.
  hills: (x, _, size, width, height) =>
    `<ellipse cx="${x}" cy="${height * 1.12}" rx="${size * 1.5}" ry="${height * 0.44}" fill="#fff" opacity=".4"/><ellipse cx="${width * 0.2}" cy="${height * 1.2}" rx="${width * 0.5}" ry="${height * 0.42}" fill="#fff" opacity=".28"/>`,
}

/**
 * Scatters bits of coloured paper around the goods. Wide banners without a title get none, since the app may write its
 * own words on them.
 */
function drawConfetti(seed: string, left: number, top: number, width: number, height: number, colours: string[]) {
  // The seed and the index determine each piece, so the same poster looks alike each time it is
  // drawn.
  return Array.from({ length: 12 }, (_, index) => {
    // `left` and `top` are where the area begins, while `width` and `height` are those of the
    // whole poster, hence the subtraction.
    const x = left + seededRandom(seed, 'x', index) * (width - left)
    const y = top + seededRandom(seed, 'y', index) * (height - top)
    // 1.8 to 4 percent of the shorter side, which is 5.4 to 12 px for 300, if the random numbers
    // run from 0 to 1.
    const side = Math.min(width, height) * (0.018 + 0.022 * seededRandom(seed, 'size', index))
    const turn = Math.floor(seededRandom(seed, 'turn', index) * 180)
    const colour = colours[index % colours.length]
    // Every third piece is a circle. With three colours, as `drawPoster` passes them, all circles
    // take the first one.
    return index % 3
      ? `<rect x="${x}" y="${y}" width="${side * 1.7}" height="${side * 0.8}" rx="${side * 0.2}" fill="${colour}" opacity=".75" transform="rotate(${turn} ${x} ${y})"/>`
      : `<circle cx="${x}" cy="${y}" r="${side * 0.55}" fill="${colour}" opacity=".75"/>`
  }).join('')
}

/**
 * An empty string leaves out its part. Without a title, the text, the tag and the button are left
 * out as well, but the badge stays.
 */
interface PosterDrawing {
  title: string
  text: string
  tag: string
  button: string
  badge: string
  look: PosterLook
  scene: Scene
  width: number
  height: number
  /** URLs of the goods' pictures, the largest first. */
  pictureUrls: string[]
}

type PosterForm = 'strip' | 'wide' | 'card' | 'tall'

function posterFormOf({ width, height }: PosterDrawing): PosterForm {
  // 702 by 300 gives 2.34 and is wide, 750 by 180 gives 4.17 and is a strip. A share of exactly 4
  // is still wide.
  const share = width / height
  return share > 4 ? 'strip' : share > 1.45 ? 'wide' : share > 0.9 ? 'card' : 'tall'
}

/**
 * Positions of the goods on each form of poster. The first two numbers are the centre, as shares of the width and the
 * height. The third is the size, roughly as a share of the shorter side.
 */
const goodsPositions: Record<PosterForm, [number, number, number][]> = {
  strip: [
    [0.83, 0.5, 0.92],
    [0.94, 0.55, 0.7],
    [0.72, 0.58, 0.62],
  ],
  wide: [
    [0.76, 0.5, 0.74],
    [0.91, 0.68, 0.46],
    [0.61, 0.74, 0.4],
  ],
  card: [
    [0.66, 0.66, 0.6],
    [0.25, 0.76, 0.38],
    [0.88, 0.42, 0.26],
  ],
  tall: [
    [0.5, 0.57, 0.62],
    [0.19, 0.68, 0.34],
    [0.82, 0.69, 0.36],
    [0.16, 0.44, 0.26],
    [0.84, 0.45, 0.28],
  ],
}

/**
 * Positions of the goods on a banner without words. Stores use such banners as signboards, which the app crops at the
 * edges.
 */
const goodsPositionsWithoutWords = [
  [0.5, 0.5, 0.66],
  [0.32, 0.54, 0.5],
  [0.68, 0.54, 0.5],
]

/**
 * Returns the centre and the size of the largest product. The rest of the poster is arranged around it. Exception: wide
 * banners without a title have their products in the middle.
 */
function mainProductPosition(width: number, height: number, form: PosterForm) {
  const [[x, y, share]] = goodsPositions[form]
  // Limits the goods on wide and tall posters so that they leave room for the words. A banner of
  // 702 by 300 has the unit min(308.88, 300) = 300, and its main product is 300 * 0.74 = 222 px
  // large.
  const unit = Math.min(form === 'wide' ? width * 0.44 : width, form === 'tall' ? height * 0.66 : height)
  return { x: x * width, y: y * height, size: unit * share, unit }
}

/**
 * Defines the gradients to which the other functions refer by id, such as `url(#title)` or
 * `url(#button)`. Renaming an id here means renaming it there. Both `drawPoster` and
 * `drawPageBackground` need them.
 */
function drawDefinitions(
  { look }: Pick<PosterDrawing, 'look'>,
  { x, y, unit }: ReturnType<typeof mainProductPosition>,
) {
  const { ground, ink, accent, isDark } = posterLooks[look]
  // White that fades from the centre outwards, fainter on dark looks. The index doubles as the
  // offset, 0 for the middle and 1 for the edge.
  const ray = [isDark ? 0.26 : 0.6, 0].map(
    (opacity, index) => `<stop offset="${index}" stop-color="#fff" stop-opacity="${opacity}"/>`,
  )
  return `<defs>
    ${makeGradient('ground', ground)}${makeGradient('title', isDark ? ['#fff', '#ffeebb'] : [ink, ink], 'x2="0" y2="1"')}
    ${makeGradient('button', isDark ? ['#fff6d6', '#ffd970'] : [accent, ink])}${glowGradient}${shadeGradient}
    <radialGradient id="ray" gradientUnits="userSpaceOnUse" cx="${x}" cy="${y}" r="${unit * 1.6}">${ray.join('')}</radialGradient>
  </defs>`
}

function drawGoodsOnPoster({ pictureUrls, width, height, title }: PosterDrawing, form: PosterForm, unit: number) {
  const positions = form === 'wide' && !title ? goodsPositionsWithoutWords : goodsPositions[form]
  // Pictures beyond the number of positions are dropped.
  const drawn = pictureUrls.slice(0, positions.length).map((pictureUrl, index) => {
    const [x, y, share] = positions[index]
    // Positions are shares of the poster's width and height, but sizes are shares of `unit`, so
    // goods stay square on every form. The shadow sits at 95 percent of the picture's height,
    // beneath its foot.
    const side = unit * share
    const [left, top] = [x * width - side / 2, y * height - side / 2]
    return `<ellipse cx="${x * width}" cy="${top + side * 0.95}" rx="${side * 0.38}" ry="${side * 0.06}" fill="url(#shade)"/><image xlink:href="${pictureUrl}" x="${left}" y="${top}" width="${side}" height="${side}"/>`
  })
  // Draws the largest product last, so that it lies on top.
  return drawn.reverse().join('')
}

/**
 * The order in the list is the order of the layers, from the ground up to the words. Parts that
 * don't apply are `false` or empty and are filtered out. Confetti on wide banners keeps to the
 * right half, away from the words, and on tall posters it begins below 36 percent of the height.
 */
export function drawPoster(poster: PosterDrawing): string {
  const { width, height, scene, title } = poster
  const { ink, accent, isDark } = posterLooks[poster.look]
  const form = posterFormOf(poster)
  const centre = mainProductPosition(width, height, form)
  const { x, y, size, unit } = centre
  const paper = [isDark ? '#ffe9a8' : accent, '#fff', '#ffc94d']
  return makeSvg(
    width,
    height,
    [
      drawDefinitions(poster, centre),
      scene !== 'clear' && `<rect width="${width}" height="${height}" fill="url(#ground)"/>`,
      scenes[scene](x, y, size, width, height),
      title && form === 'wide' && drawConfetti(title, width * 0.5, 0, width, height, paper),
      form === 'tall' && drawConfetti(title, 0, height * 0.36, width, height, paper),
      poster.pictureUrls.length > 0 &&
        `<circle cx="${x}" cy="${y}" r="${size * 0.62}" fill="url(#glow)" opacity="${isDark ? 0.4 : 0.85}"/>`,
      drawGoodsOnPoster(poster, form, unit),
      drawBadge(poster, x + size * 0.36, y - size * 0.34, unit),
      title && drawWordsByForm[form](poster, isDark ? '#fff' : ink, isDark ? '#a81208' : '#fff'),
    ]
      .filter(Boolean)
      .join(''),
  )
}

/** Draws a background for the top of a page. Its lower end is transparent, so that it fades into the page's colour. */
export function drawPageBackground(look: PosterLook, scene: Scene, width: number, height: number): string {
  // Takes size and unit from the wide form but moves the centre to the middle of the page. For 750
  // by 520, the centre is at 375 and 208 and the unit is 330.
  const centre = { ...mainProductPosition(width, height, 'wide'), x: width / 2, y: height * 0.4 }
  // White parts of a mask show and transparent ones hide. Ground and pattern are therefore full
  // down to 55 percent of the height and gone at the lower edge.
  const fade = `<linearGradient id="fade" x2="0" y2="1"><stop offset=".55" stop-color="#fff"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient>`
  return makeSvg(
    width,
    height,
    `${drawDefinitions({ look }, centre)}${fade}<mask id="faded"><rect width="${width}" height="${height}" fill="url(#fade)"/></mask>
    <g mask="url(#faded)"><rect width="${width}" height="${height}" fill="url(#ground)"/>${scenes[scene](centre.x, centre.y, centre.size, width, height)}</g>`,
  )
}

/**
 * Texts have their left end and baseline at 0, so `x` and `y` are where the baseline starts, not
 * the upper left corner.
 */
const drawAt = (x: number, y: number, content: string, colour: string) =>
  `<g transform="translate(${x} ${y})" fill="${colour}">${content}</g>`

/**
 * Draws the words twice. The faint copy comes first and lies a little to the right and below, at
 * size 100 by 3 and 4.5 px, so it looks like a shadow.
 */
const drawHeadline = (x: number, y: number, { content }: Text, size: number) =>
  `<g transform="translate(${x + size * 0.03} ${y + size * 0.045})" fill="#5a0a00" opacity=".16">${content}</g>${drawAt(x, y, content, 'url(#title)')}`

/**
 * Here `x` and `y` are the upper left corner of the box. At size 20 it is 35.2 high, has 12.4 of
 * room on each side and puts the baseline 25 below its top. The returned width includes the room,
 * so the result can be centred like a text.
 */
function drawPill(x: number, y: number, text: string, size: number, ground: string, colour: string) {
  const { content, width } = textToSvg(text, size)
  const [room, height] = [size * 0.62, size * 1.76]
  const box = `<rect x="${x}" y="${y}" width="${width + 2 * room}" height="${height}" rx="${height / 2}" fill="${ground}"/>`
  return { content: box + drawAt(x + room, y + height * 0.71, content, colour), width: width + 2 * room }
}

/**
 * Centred on `x` and `y`, so that it turns around its own middle and a longer text grows to both
 * sides. The size depends on the unit alone, as the badge may appear without a title.
 */
function drawBadge({ badge: text }: PosterDrawing, x: number, y: number, unit: number) {
  if (!text) return ''
  const size = unit * 0.092
  const { content, width } = textToSvg(text, size)
  const [room, height] = [size * 0.5, size * 1.6]
  return `<g transform="translate(${x} ${y}) rotate(8)"><rect x="${-width / 2 - room}" y="${-height / 2}" width="${width + 2 * room}" height="${height}" rx="${size * 0.35}" fill="#ffe14d" stroke="#fff" stroke-width="${size * 0.1}"/>${drawAt(-width / 2, size * 0.36, content, '#d81e06')}</g>`
}

/**
 * Draws the words on each form of poster. `ink` is their colour on the background, `onButton` their colour on buttons.
 */
const drawWordsByForm: Record<PosterForm, (poster: PosterDrawing, ink: string, onButton: string) => string> = {
  strip({ width, height, title, text, button }, ink, onButton) {
    const size = fittingFontSize(title, height * 0.36, width * 0.4)
    const name = textToSvg(title, size)
    const left = height * 0.24
    // The button follows the measured title: at height 100, a title 120 wide puts it at 24 + 120 +
    // 18 = 162.
    const beside = left + name.width + height * 0.18
    const action = button && drawPill(beside, height * 0.32, button, height * 0.2, 'url(#button)', onButton).content
    const line = text && drawAt(left, height * 0.8, textToSvg(text, height * 0.17).content, ink)
    // Without a second line, the title moves down towards the middle. `line` and `action` are
    // empty strings if unused, so they can simply be appended.
    return drawHeadline(left, height * (text ? 0.52 : 0.63), name, size) + line + action
  },
  wide({ width, height, title, text, tag, button }, ink, onButton) {
    const left = width * 0.055
    // Together with the left edge, the words end at 50.5 percent of the width, before the centre
    // of the main product.
    const room = width * 0.45
    const size = fittingFontSize(title, height * 0.225, room)
    // A tag needs space above the title. With a button but no tag the words move up, with neither
    // they sit lowest. At height 300 the title's baseline is at 136.5, 111 or 141.
    const top = height * (tag ? 0.145 : button ? 0.06 : 0.16)
    const lines = [drawHeadline(left, top + height * 0.31, textToSvg(title, size), size)]
    if (tag) lines.push(drawPill(left, height * 0.1, tag, height * 0.066, ink, onButton).content)
    const small = fittingFontSize(text, height * 0.092, room)
    if (text)
      lines.push(`<g opacity=".86">${drawAt(left, top + height * 0.455, textToSvg(text, small).content, ink)}</g>`)
    if (button)
      lines.push(drawPill(left, height * 0.715, `${button} ›`, height * 0.086, 'url(#button)', onButton).content)
    return lines.join('')
  },
  card({ width, height, title, text, button }, ink, onButton) {
    const left = width * 0.08
    const size = fittingFontSize(title, width * 0.15, width * 0.84)
    const lines = [drawHeadline(left, height * 0.09 + size * 0.8, textToSvg(title, size), size)]
    // Depends on the fitted size, so the text moves up when a long title shrinks. On a card of 300
    // by 300 with a title at size 45, this is 76.5.
    const under = height * 0.09 + size * 1.1
    const small = fittingFontSize(text, width * 0.085, width * 0.84)
    if (text)
      lines.push(`<g opacity=".8">${drawAt(left, under + small * 1.1, textToSvg(text, small).content, ink)}</g>`)
    if (button) lines.push(drawPill(left, height * 0.82, button, width * 0.06, 'url(#button)', onButton).content)
    return lines.join('')
  },
  tall({ width, height, title, text, tag, button }, ink, onButton) {
    // Expects content that starts at 0 and shifts it by half of the free width. This is why title,
    // text and pills are all drawn at 0 first.
    const drawCentred = (y: number, { content, width: room }: Text) =>
      `<g transform="translate(${(width - room) / 2} ${y})">${content}</g>`
    // Baseline of the title. Text and tag keep distances from it in multiples of the title's size,
    // so the group stays together when the title shrinks. The button has its own fixed place near
    // the lower edge.
    const foot = height * 0.225
    const size = fittingFontSize(title, height * 0.115, width * 0.84)
    const name = textToSvg(title, size)
    const lines = [drawCentred(foot, { ...name, content: drawHeadline(0, 0, name, size) })]
    const line = textToSvg(text, fittingFontSize(text, size * 0.34, width * 0.84))
    if (text) lines.push(drawCentred(foot + size * 0.72, { ...line, content: drawAt(0, 0, line.content, ink) }))
    // This is the upper edge of the pill, which is about 0.48 of the title's size high and so ends
    // above the letters.
    if (tag) lines.push(drawCentred(foot - size * 1.62, drawPill(0, 0, tag, size * 0.27, ink, onButton)))
    if (button) lines.push(drawCentred(height * 0.87, drawPill(0, 0, button, width * 0.062, 'url(#button)', onButton)))
    return lines.join('')
  },
}

/**
 * Expects the colour without "#", which is added here.
 */
export function drawCornerLabel(text: string, colour: string) {
  const { content, width } = textToSvg(text, 26)
  // Leaves 9 px before the text and 11 after it. The shape is 42 px high, 28 straight and 14 for
  // the one rounded corner at the lower right.
  const right = width + 20
  return makeSvg(
    100,
    100,
    `<path d="M0 0H${right}V28a14 14 0 0 1-14 14H0Z" fill="#${colour}"/>${drawAt(9, 30, content, '#fff')}`,
  )
}
