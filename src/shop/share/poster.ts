import { systemInfo } from '@/kit/system'
import { formatAmount } from '@/utils/amounts'
import type { PosterBox, PosterItem } from '@/utils/picture'
import type { PosterOptions } from '@/utils/poster-options'
import groupStart from '@/assets/drawings/group-start.svg?no-inline'

const margin = 30

type NamedBoxes = Record<string, PosterBox>
// Values for the `callBack` of a poster's element. They place it relative to the element drawn before, or to the title.
const positionBelow =
  (gap: number) =>
  ({ ey }: PosterBox) => ({ x: margin, y: ey + gap })
const positionBeside =
  (gap: number) =>
  ({ ex, sy }: PosterBox) => ({ x: ex + gap, y: sy })
const positionOnPrevious = ({ sx, sy }: PosterBox) => ({ x: sx, y: sy })
const positionBelowTitle =
  (x: number, gap: number) =>
  (_: PosterBox, { goodsTitle }: NamedBoxes) => ({ x, y: goodsTitle.ey + gap })

/**
 * Adds a parameter to a picture's url, since the browser may hold a cached copy that it doesn't allow to be drawn on a
 * canvas.
 */
const uncachedUrl = (url = '') => (/^https?:/.test(url) ? `${url}${url.includes('?') ? '&' : '?'}t=${Date.now()}` : url)

/** Returns the approximate width of a text. Latin characters are narrower than Chinese ones. */
const textWidthOf = (text: string, size: number) =>
  [...text].reduce((sum, character) => sum + (character > 'ÿ' ? size : size * 0.6), 0)

/** Splits tags into rows that fit into `width`. */
export function tagRows(tags: string[], width: number): string[][] {
  const rows: string[][] = []
  let freeWidth = 0
  for (const tag of tags) {
    const tagWidth = textWidthOf(tag, 24) + 40
    if (rows.length && tagWidth <= freeWidth) rows.at(-1)!.push(tag)
    else {
      rows.push([tag])
      freeWidth = width + 20
    }
    freeWidth -= tagWidth
  }
  return rows
}
const tagRowHeight = 65

const tagItems = (text: string, index: number, row: number): PosterItem[] => [
  {
    type: 'text',
    text,
    color: '#FF3A48',
    font: { size: 24 },
    callBack: ({ ex, sy, ey }) => (index ? { x: ex + 30, y: sy + 10 } : { x: margin + 10, y: ey + (row ? 26 : 30) }),
  },
  {
    type: 'rect',
    color: '#FF3A48',
    outline: 1.5,
    r: 5,
    callBack: ({ sx, sy, ex, ey }) => ({ x: sx - 10, y: sy - 10, w: ex - sx + 20, h: ey - sy + 20 }),
  },
]

function titleItems({ posterTitle = '', tag }: PosterOptions, width: number): PosterItem[] {
  const title: PosterItem = {
    type: 'text',
    name: 'goodsTitle',
    text: posterTitle,
    w: width,
    indent: tag ? 74 : 0,
    font: { size: 28 },
    line: { height: 42, num: 2 },
    callBack: positionBelow(30),
  }
  if (!tag) return [title]
  return [
    title,
    {
      type: 'rect',
      color: tag === '快递团' ? '#236DF8' : '#FF3B4A',
      w: 64,
      h: 28,
      r: 4,
      callBack: ({ sx, sy }) => ({ x: sx, y: sy + 7 }),
    },
    {
      type: 'text',
      text: tag,
      color: '#fff',
      w: 64,
      font: { size: 18 },
      line: { height: 28, num: 1 },
      textAlign: 'center',
      callBack: positionOnPrevious,
    },
  ]
}

function countdownItems([days, ...clock]: (string | number)[]): PosterItem[] {
  const line = { height: 40 }
  return [
    { type: 'text', text: '团购仅剩', font: { size: 28 }, line, callBack: positionBelowTitle(margin, 22) },
    { type: 'text', text: `${days}天`, color: '#F02020', font: { size: 24 }, line, callBack: positionBeside(18) },
    ...clock.flatMap((timeUnit, index): PosterItem[] => [
      { type: 'rect', color: '#FF0000', w: 40, h: 40, r: 4, callBack: positionBeside(index ? 0 : 14) },
      {
        type: 'text',
        text: String(timeUnit),
        color: '#fff',
        w: 40,
        font: { size: 24, weight: 600 },
        line,
        textAlign: 'center',
        callBack: positionOnPrevious,
      },
      {
        type: 'text',
        text: index < clock.length - 1 ? ':' : '',
        color: '#FF0000',
        w: 20,
        font: { size: 28, weight: 600 },
        line,
        textAlign: 'center',
        callBack: positionBeside(0),
      },
    ]),
  ]
}

const startTimeItems = (text: string): PosterItem[] => [
  { type: 'image', src: groupStart, w: 342, h: 40, callBack: positionBelowTitle(margin, 36) },
  {
    type: 'text',
    text,
    color: '#FF5C5E',
    w: 300,
    font: { size: 24 },
    line: { height: 40, num: 1 },
    textAlign: 'center',
    callBack: ({ sx, sy }) => ({ x: sx + 42, y: sy }),
  },
]

/**
 * Returns a price as text. Numbers are amounts in yuan and get a "￥". Other texts, such as "50积分", stay as they are.
 */
const formatPosterPrice = (price: string | number) =>
  Number.isNaN(Number(price)) ? String(price) : `￥${formatAmount(price)}`

/** Returns all elements of a poster, from top to bottom. `width` is the width of the canvas. */
export function posterItems(options: PosterOptions, width: number): PosterItem[] {
  const { posterPrice, posterLine, posterSellPoint, posterTags = [], groupEndTime, groupStartTime } = options
  const contentWidth = width - 2 * margin
  const codeWidth = width / 2.8
  const centred = { x: 0, w: width, textAlign: 'center' } as const
  const items: (PosterItem | undefined | '' | 0)[] = [
    {
      type: 'text',
      text: options.posterTip || '推荐一个好物给你，请查收~',
      ...centred,
      y: 34,
      color: '#666',
      font: { size: 30 },
      line: { height: 36, num: 1 },
    },
    {
      type: 'image',
      src: uncachedUrl(options.posterImg),
      w: contentWidth,
      h: contentWidth,
      r: 12,
      callBack: positionBelow(16),
    },
    posterPrice && {
      type: 'text',
      name: 'goodsPrice',
      text: formatPosterPrice(posterPrice),
      color: '#FF0000',
      font: { size: 28, weight: 'bold' },
      callBack: positionBelow(30),
    },
    posterLine && {
      type: 'text',
      text: formatPosterPrice(posterLine),
      color: '#999',
      font: { size: 24 },
      line: { style: 'lineThrough', width: 2 },
      callBack: (previous, { goodsPrice }) =>
        goodsPrice ? { x: goodsPrice.ex + 20, y: goodsPrice.sy + 2 } : positionBelow(30)(previous),
    },
    posterSellPoint && {
      type: 'text',
      text: posterSellPoint,
      color: '#666666',
      w: contentWidth,
      font: { size: 24 },
      line: { num: 1 },
      callBack: positionBelow(30),
    },
    ...tagRows(posterTags, contentWidth).flatMap((tags, row) =>
      tags.flatMap((tag, index) => tagItems(tag, index, row)),
    ),
    ...titleItems(options, contentWidth),
    ...(groupEndTime ? countdownItems(groupEndTime) : []),
    ...(groupStartTime ? startTimeItems(groupStartTime) : []),
    {
      type: 'image',
      src: options.posterQrCodeImg ?? '',
      w: codeWidth,
      h: codeWidth,
      r: 12,
      callBack: positionBelowTitle((width - codeWidth) / 2, groupEndTime || groupStartTime ? 180 : 30),
    },
    {
      type: 'text',
      text: options.posterShareTip || '长按或扫描查看',
      color: '#999999',
      ...centred,
      font: { size: 24 },
      callBack: ({ ey }) => ({ y: ey + 30 }),
    },
  ]
  return items.filter((item) => !!item)
}

/** Returns a height for the poster that suits the phone's screen. */
export function defaultPosterHeight(): number {
  const height = systemInfo.screenHeight * 1.75
  if (height < 1060) return 1100
  return height > 1500 ? 1350 : height
}

/**
 * Returns the height that a poster needs for all its elements and a title of two lines. On short screens, the code at
 * the bottom would otherwise be cut off.
 */
export function minPosterHeight(options: PosterOptions, width: number): number {
  const { posterPrice, posterLine, posterSellPoint, posterTags, groupEndTime, groupStartTime } = options
  const picture = 86 + width - 2 * margin
  const price = posterPrice || posterLine ? 64 : 0
  const sellPoint = posterSellPoint ? 59 : 0
  const rowCount = tagRows(posterTags ?? [], width - 2 * margin).length
  const tags = rowCount && 69 + (rowCount - 1) * tagRowHeight
  const title = 30 + 84
  const code = (groupEndTime || groupStartTime ? 180 : 30) + width / 2.8 + 30 + 29
  return picture + price + sellPoint + tags + title + code + margin
}
