/*
 * Composes a puzzle picture from random emojis, then derives two pictures from that one scene: the
 * background with a darkened gap, and the loose piece that fits it. `drawPuzzle` embeds the emojis
 * as data URLs and hands them to `drawScene`, whose markup goes into both. With sharp at hand the
 * results become WebP bitmaps; otherwise they stay SVG. The position of the gap comes from the
 * caller, while the scene is drawn by lot at every call.
 */
import { randomInt } from 'node:crypto'
import { puzzleSize, type Puzzle } from '../world/tools/puzzles'
import { emojiCodePointsOf, tones, type Tone } from './picture-urls'
import { readEmoji } from './draw'
import { toDataUrl, loadSharp } from './paint'
import { makeGradient, makeSvg } from './svg'

const { width, height, piece } = puzzleSize

const sets: [Tone, string[]][] = [
  ['fruit', ['🍓', '🍊', '🍋', '🍑', '🍇', '🍍']],
  ['sport', ['⛺', '🌲', '🏔️', '🛶', '🎒', '🔥']],
  ['beauty', ['🌷', '🌸', '🎀', '🦋', '🌹', '💐']],
  ['baby', ['🧸', '🎈', '🚂', '🦄', '🎨', '🪁']],
  ['drink', ['🍵', '🍰', '🍩', '🥐', '🍪', '🧋']],
]

const randomItemOf = <T>(list: readonly T[]) => list[randomInt(list.length)]

/** Outline of the puzzle piece, with a knob at the top and a dent on the right. */
const pieceOutline = (() => {
  // The sides keep 2 px from the box, which leaves room for the stroke. The knob's radius is 7, so
  // it rises from 10 to 3.
  const [left, top, right, bottom, knob] = [2, 10, piece - 2, piece - 2, 7]
  const middle = (left + right) / 2
  const centre = (top + bottom) / 2
  return `M${left} ${top}H${middle - knob}a${knob} ${knob} 0 1 1 ${2 * knob} 0H${right}V${centre - knob}a${knob} ${knob} 0 1 0 0 ${2 * knob}V${bottom}H${left}Z`
})()

function drawScene(pictureUrls: string[], tone: Tone) {
  const [light, deep] = tones[tone]
  const spots = Array.from({ length: 9 }, () => {
    const [x, y, size] = [randomInt(width), randomInt(height), randomInt(14, 60)]
    return `<circle cx="${x}" cy="${y}" r="${size}" fill="${randomItemOf(['#fff', deep, light])}" opacity=".5"/>`
  })
  const placed = pictureUrls.map((pictureUrl, index) => {
    const size = randomInt(54, 84)
    // Four pictures fit in a row: index 5 starts near x = 88 and y = 84, before the random shift.
    const x = (index % 4) * 88 + randomInt(-14, 14)
    const y = Math.floor(index / 4) * 84 + randomInt(-10, 16)
    const turn = `rotate(${randomInt(-30, 30)} ${x + size / 2} ${y + size / 2})`
    return `<image xlink:href="${pictureUrl}" x="${x}" y="${y}" width="${size}" height="${size}" transform="${turn}"/>`
  })
  return `<defs>${makeGradient('ground', [light, deep])}</defs><rect width="${width}" height="${height}" fill="url(#ground)"/>${spots.join('')}${placed.join('')}`
}

/** Puts a bitmap into an SVG that states its size in px, since the bitmap has twice as many pixels. */
const toSizedSvgUrl = (picture: string, width: number, height: number) =>
  `data:image/svg+xml,${encodeURIComponent(makeSvg(width, height, `<image xlink:href="${picture}" width="${width}" height="${height}"/>`))}`

/**
 * Draws the puzzle and its missing piece. Both are sent within the response, as bitmaps if possible, so that programs
 * can't read the position of the gap from a URL or an SVG.
 */
export async function drawPuzzle({ left, top }: Puzzle) {
  const paint = await loadSharp()
  const [tone, emojis] = randomItemOf(sets)
  const emojiUrlOf = async (emoji: string) => {
    const picture = readEmoji(emojiCodePointsOf(emoji))!
    return paint ? toDataUrl('image/png', await paint(picture).png().toBuffer()) : toDataUrl('image/webp', picture)
  }
  const emojiUrls = await Promise.all(Array.from({ length: 8 }, () => emojiUrlOf(randomItemOf(emojis))))
  // Draw this once and use it twice. `drawScene` picks random values, so a second call would give
  // a piece that doesn't match the gap.
  const drawn = drawScene(emojiUrls, tone)
  const gap = `<path d="${pieceOutline}" transform="translate(${left} ${top})" fill="#000" fill-opacity=".5" stroke="#fff" stroke-width="1.5" stroke-opacity=".8"/>`
  // The inner group moves the scene by the negative position, so the part under the gap lands at
  // the origin. The clip sits on the outer group and thus stays in place.
  const cut = `<defs><clipPath id="cut"><path d="${pieceOutline}"/></clipPath></defs><g clip-path="url(#cut)"><g transform="translate(${-left} ${-top})">${drawn}</g></g><path d="${pieceOutline}" fill="none" stroke="#fff" stroke-width="2"/>`

  const toPictureUrl = async (content: string, width: number, height: number) => {
    const drawing = makeSvg(width, height, content)
    if (!paint) return `data:image/svg+xml,${encodeURIComponent(drawing)}`
    // Sharp renders an SVG at 72 dpi by default, so 144 doubles the pixels on each side.
    const painted = paint(Buffer.from(drawing), { density: 144 }).webp({ quality: 80, effort: 2 })
    return toSizedSvgUrl(toDataUrl('image/webp', await painted.toBuffer()), width, height)
  }
  return { background: await toPictureUrl(drawn + gap, width, height), block: await toPictureUrl(cut, piece, piece) }
}
