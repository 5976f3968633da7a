import { systemInfo } from '@/kit/system'
import { formatAmount } from '@/utils/cents'
import type { PosterBox, PosterItem } from '@/utils/picture'
import type { PosterOptions } from '@/utils/poster-options'
import groupStart from '@/assets/drawings/group-start.svg?no-inline'

const margin = 30

type Named = Record<string, PosterBox>
// Places for a poster's elements, as `callBack` returns them. Each place depends on the element that was drawn before,
// or on the title.
const below =
  (gap: number) =>
  ({ ey }: PosterBox) => ({ x: margin, y: ey + gap })
const beside =
  (gap: number) =>
  ({ ex, sy }: PosterBox) => ({ x: ex + gap, y: sy })
const onto = ({ sx, sy }: PosterBox) => ({ x: sx, y: sy })
const belowTitle =
  (x: number, gap: number) =>
  (_: PosterBox, { goodsTitle }: Named) => ({ x, y: goodsTitle.ey + gap })

/**
 * Adds a parameter to a picture's address, so that the browser loads it again. Without that, it may use a cached copy
 * that it doesn't allow to be drawn on a canvas.
 */
const freshAddress = (address = '') =>
  /^https?:/.test(address) ? `${address}${address.includes('?') ? '&' : '?'}t=${Date.now()}` : address

/** Returns the approximate width of a text. Latin characters are narrower than Chinese ones. */
const textWidth = (text: string, size: number) =>
  [...text].reduce((sum, sign) => sum + (sign > 'ÿ' ? size : size * 0.6), 0)

/** Splits tags into rows that fit into `width`. */
export function tagRows(tags: string[], width: number): string[][] {
  const rows: string[][] = []
  let rest = 0
  for (const tag of tags) {
    const room = textWidth(tag, 24) + 40
    if (rows.length && room <= rest) rows.at(-1)!.push(tag)
    else {
      rows.push([tag])
      rest = width + 20
    }
    rest -= room
  }
  return rows
}
const rowHeight = 65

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
    callBack: below(30),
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
      callBack: onto,
    },
  ]
}

function endItems([days, ...clock]: (string | number)[]): PosterItem[] {
  const line = { height: 40 }
  return [
    { type: 'text', text: '团购仅剩', font: { size: 28 }, line, callBack: belowTitle(margin, 22) },
    { type: 'text', text: `${days}天`, color: '#F02020', font: { size: 24 }, line, callBack: beside(18) },
    ...clock.flatMap((part, index): PosterItem[] => [
      { type: 'rect', color: '#FF0000', w: 40, h: 40, r: 4, callBack: beside(index ? 0 : 14) },
      {
        type: 'text',
        text: String(part),
        color: '#fff',
        w: 40,
        font: { size: 24, weight: 600 },
        line,
        textAlign: 'center',
        callBack: onto,
      },
      {
        type: 'text',
        text: index < clock.length - 1 ? ':' : '',
        color: '#FF0000',
        w: 20,
        font: { size: 28, weight: 600 },
        line,
        textAlign: 'center',
        callBack: beside(0),
      },
    ]),
  ]
}

const startItems = (text: string): PosterItem[] => [
  { type: 'image', src: groupStart, w: 342, h: 40, callBack: belowTitle(margin, 36) },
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
const priceText = (price: string | number) => (Number.isNaN(Number(price)) ? String(price) : `￥${formatAmount(price)}`)

/** Returns all elements of a poster, from top to bottom. `width` is the width of the canvas. */
export function posterItems(options: PosterOptions, width: number): PosterItem[] {
  const { posterPrice, posterLine, posterSellPoint, posterTags = [], groupEndTime, groupStartTime } = options
  const edge = width - 2 * margin
  const codeEdge = width / 2.8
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
    { type: 'image', src: freshAddress(options.posterImg), w: edge, h: edge, r: 12, callBack: below(16) },
    posterPrice && {
      type: 'text',
      name: 'goodsPrice',
      text: priceText(posterPrice),
      color: '#FF0000',
      font: { size: 28, weight: 'bold' },
      callBack: below(30),
    },
    posterLine && {
      type: 'text',
      text: priceText(posterLine),
      color: '#999',
      font: { size: 24 },
      line: { style: 'lineThrough', width: 2 },
      callBack: (previous, { goodsPrice }) =>
        goodsPrice ? { x: goodsPrice.ex + 20, y: goodsPrice.sy + 2 } : below(30)(previous),
    },
    posterSellPoint && {
      type: 'text',
      text: posterSellPoint,
      color: '#666666',
      w: edge,
      font: { size: 24 },
      line: { num: 1 },
      callBack: below(30),
    },
    ...tagRows(posterTags, edge).flatMap((tags, row) => tags.flatMap((tag, index) => tagItems(tag, index, row))),
    ...titleItems(options, edge),
    ...(groupEndTime ? endItems(groupEndTime) : []),
    ...(groupStartTime ? startItems(groupStartTime) : []),
    {
      type: 'image',
      src: options.posterQrCodeImg ?? '',
      w: codeEdge,
      h: codeEdge,
      r: 12,
      callBack: belowTitle((width - codeEdge) / 2, groupEndTime || groupStartTime ? 180 : 30),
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
export function usualHeight(): number {
  const height = systemInfo.screenHeight * 1.75
  if (height < 1060) return 1100
  return height > 1500 ? 1350 : height
}

/**
 * Returns the height that a poster needs for all its elements and a title of two lines. On short screens, the code at
 * the bottom would otherwise be cut off.
 */
export function leastHeight(options: PosterOptions, width: number): number {
  const { posterPrice, posterLine, posterSellPoint, posterTags, groupEndTime, groupStartTime } = options
  const picture = 86 + width - 2 * margin
  const price = posterPrice || posterLine ? 64 : 0
  const sellPoint = posterSellPoint ? 59 : 0
  const rowCount = tagRows(posterTags ?? [], width - 2 * margin).length
  const tags = rowCount && 69 + (rowCount - 1) * rowHeight
  const title = 30 + 84
  const code = (groupEndTime || groupStartTime ? 180 : 30) + width / 2.8 + 30 + 29
  return picture + price + sellPoint + tags + title + code + margin
}
