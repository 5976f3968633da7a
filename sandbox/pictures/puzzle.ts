import { randomInt } from 'node:crypto'
import { puzzleSize, type Puzzle } from '../world/tools/puzzles'
import { emojiCode, tones, type Tone } from './addresses'
import { readEmoji } from './draw'
import { dataUrl, loadSharp } from './paint'
import { gradient, svg } from './svg'

const { width, height, piece } = puzzleSize

const sets: [Tone, string[]][] = [
  ['fruit', ['🍓', '🍊', '🍋', '🍑', '🍇', '🍍']],
  ['sport', ['⛺', '🌲', '🏔️', '🛶', '🎒', '🔥']],
  ['beauty', ['🌷', '🌸', '🎀', '🦋', '🌹', '💐']],
  ['baby', ['🧸', '🎈', '🚂', '🦄', '🎨', '🪁']],
  ['drink', ['🍵', '🍰', '🍩', '🥐', '🍪', '🧋']],
]

const anyOf = <T>(list: readonly T[]) => list[randomInt(list.length)]

/** Outline of the puzzle piece, with a knob at the top and a dent on the right. */
const outline = (() => {
  const [left, top, right, bottom, knob] = [2, 10, piece - 2, piece - 2, 7]
  const middle = (left + right) / 2
  const centre = (top + bottom) / 2
  return `M${left} ${top}H${middle - knob}a${knob} ${knob} 0 1 1 ${2 * knob} 0H${right}V${centre - knob}a${knob} ${knob} 0 1 0 0 ${2 * knob}V${bottom}H${left}Z`
})()

function scene(things: string[], tone: Tone) {
  const [light, deep] = tones[tone]
  const spots = Array.from({ length: 9 }, () => {
    const [x, y, size] = [randomInt(width), randomInt(height), randomInt(14, 60)]
    return `<circle cx="${x}" cy="${y}" r="${size}" fill="${anyOf(['#fff', deep, light])}" opacity=".5"/>`
  })
  const placed = things.map((pictureUrl, index) => {
    const size = randomInt(54, 84)
    const x = (index % 4) * 88 + randomInt(-14, 14)
    const y = Math.floor(index / 4) * 84 + randomInt(-10, 16)
    const turn = `rotate(${randomInt(-30, 30)} ${x + size / 2} ${y + size / 2})`
    return `<image xlink:href="${pictureUrl}" x="${x}" y="${y}" width="${size}" height="${size}" transform="${turn}"/>`
  })
  return `<defs>${gradient('ground', [light, deep])}</defs><rect width="${width}" height="${height}" fill="url(#ground)"/>${spots.join('')}${placed.join('')}`
}

/** Puts a bitmap into an SVG that states its size in px, since the bitmap has twice as many pixels. */
const sized = (picture: string, width: number, height: number) =>
  `data:image/svg+xml,${encodeURIComponent(svg(width, height, `<image xlink:href="${picture}" width="${width}" height="${height}"/>`))}`

/**
 * Draws the puzzle and its missing piece. Both are sent within the response, as bitmaps if possible, so that programs
 * can't read the place of the gap from an address or an SVG.
 */
export async function drawPuzzle({ left, top }: Puzzle) {
  const paint = await loadSharp()
  const [tone, emojis] = anyOf(sets)
  const emoji = async (sign: string) => {
    const picture = readEmoji(emojiCode(sign))!
    return paint ? dataUrl('image/png', await paint(picture).png().toBuffer()) : dataUrl('image/webp', picture)
  }
  const things = await Promise.all(Array.from({ length: 8 }, () => emoji(anyOf(emojis))))
  const drawn = scene(things, tone)
  const gap = `<path d="${outline}" transform="translate(${left} ${top})" fill="#000" fill-opacity=".5" stroke="#fff" stroke-width="1.5" stroke-opacity=".8"/>`
  const cut = `<defs><clipPath id="cut"><path d="${outline}"/></clipPath></defs><g clip-path="url(#cut)"><g transform="translate(${-left} ${-top})">${drawn}</g></g><path d="${outline}" fill="none" stroke="#fff" stroke-width="2"/>`

  const picture = async (content: string, width: number, height: number) => {
    const drawing = svg(width, height, content)
    if (!paint) return `data:image/svg+xml,${encodeURIComponent(drawing)}`
    const painted = paint(Buffer.from(drawing), { density: 144 }).webp({ quality: 80, effort: 2 })
    return sized(dataUrl('image/webp', await painted.toBuffer()), width, height)
  }
  return { background: await picture(drawn + gap, width, height), block: await picture(cut, piece, piece) }
}
