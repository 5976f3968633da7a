import type { PosterPlan } from '@/shop/share/use-poster'
import { formatAmount } from '@/utils/cents'
import type { PosterBox, PosterItem, PosterText } from '@/utils/picture'

/**
 * Converts the units of the layouts, in which the poster is 351 wide, to the units of the poster's plan. Font sizes are
 * already in the plan's units.
 */
const px = (units: number) => units * 2
export const posterWidth = px(351)

type Box = [x: number, y: number, width: number, height: number]

interface Layout {
  height: number
  boxes: Box[]
  /** Height and position of the preview, in rpx. */
  shown: { height: number; marginTop: number }
}

/** Layouts for one to five pictures, in this order. */
const layouts: Layout[] = [
  { height: 480, shown: { height: 850, marginTop: 158 }, boxes: [[16, 60, 320, 320]] },
  {
    height: 320,
    shown: { height: 600, marginTop: 183 },
    boxes: [
      [16, 60, 155, 155],
      [183, 60, 155, 155],
    ],
  },
  {
    height: 380,
    shown: { height: 718, marginTop: 181 },
    boxes: [
      [16, 60, 210, 210],
      [238, 60, 100, 100],
      [238, 170, 100, 100],
    ],
  },
  {
    height: 580,
    shown: { height: 1064, marginTop: 150 },
    boxes: [
      [16, 50, 320, 320],
      [16, 380, 100, 100],
      [128, 380, 100, 100],
      [240, 380, 100, 100],
    ],
  },
  {
    height: 430,
    shown: { height: 804, marginTop: 167 },
    boxes: [
      [16, 60, 155, 155],
      [183, 60, 155, 155],
      [16, 225, 100, 100],
      [127, 225, 100, 100],
      [238, 225, 100, 100],
    ],
  },
]

interface MaterialPoster {
  pictures: string[]
  /** Member who recommends the product or the shop window. */
  sharer?: { picture?: string; name: string; words: string }
  /** Texts about the product. A poster for a shop window has a slogan instead. */
  product?: { text: string; price?: string | number; priceTag?: string }
  /** Picture of the code that opens the shared page. */
  code?: string
}

const slogan = '健康生活，由此开始！精选好物，每一件都匠心独运。提升生活品质，快来探索，开启你的健康生活新篇章'

const below =
  (gap: number) =>
  ({ ey }: PosterBox) => ({ y: ey + px(gap) })

const picture = (src: string, [x, y, w, h]: Box, r = 5): PosterItem => ({
  type: 'image',
  src,
  x: px(x),
  y: px(y),
  w: px(w),
  h: px(h),
  r: px(r),
})

/** Returns a text that ends where the sharer's picture begins, and that doesn't cover the shop's name. */
const sharerText = (text: string, y: number, size: number, style: Partial<PosterText>): PosterText => ({
  type: 'text',
  text,
  x: px(120),
  y: px(y),
  w: px(184),
  font: { size, weight: style.font?.weight },
  color: style.color,
  line: { height: 30, num: 1 },
  textAlign: 'right',
})

function productItems({ text, price, priceTag }: NonNullable<MaterialPoster['product']>): PosterItem[] {
  const red = { color: '#FF0000', w: px(150) }
  const textItem: PosterItem = {
    type: 'text',
    text: text || '    ', // keeps the height of the line
    x: px(16),
    w: px(240),
    font: { size: 28, weight: 'bold' },
    line: { height: 36, num: 2 },
    wordWrap: 'break-word',
    callBack: below(10),
  }
  if (!price) return [textItem]
  const bold = (size: number) => ({ ...red, font: { size, weight: 'bold' }, line: { height: 34 } }) as const
  // A price in points is a text, such as "50积分+9.9元".
  if (Number.isNaN(Number(price)))
    return [textItem, { type: 'text', text: String(price), x: px(16), ...bold(40), w: px(245), callBack: below(25) }]
  return [
    textItem,
    { type: 'text', text: '¥', x: px(16), ...bold(28), callBack: below(25) },
    // The amount is on the same line as the "¥" sign.
    { type: 'text', text: formatAmount(price), x: px(25), ...bold(56), w: undefined, callBack: below(-22) },
    ...(priceTag
      ? [
          {
            type: 'text',
            text: priceTag,
            color: red.color,
            font: { size: 22 },
            line: { height: 34 },
            callBack: ({ ex, sy }: PosterBox) => ({ x: ex + px(6), y: sy + px(2) }),
          } as const,
        ]
      : []),
  ]
}

/** Returns the plan by which the poster is drawn, with the poster's size. */
export function layMaterialPoster({ pictures, sharer, product, code }: MaterialPoster): PosterPlan {
  const { height, boxes, shown } = layouts[pictures.length - 1]
  const items: PosterItem[] = [
    picture('icon.svg', [16, 16, 32, 32]),
    { type: 'text', text: 'Lumeno', x: px(56), y: px(24), font: { size: 28, weight: 'bold' }, line: { height: 34 } },
    ...(sharer?.picture ? [picture(sharer.picture, [311, 20, 24, 24], 50)] : []),
    ...(sharer
      ? [
          sharerText(sharer.name, 17, 24, {}),
          sharerText(sharer.words, 36, 18, { color: '#989FA7', font: { weight: 'bold' } }),
        ]
      : []),
    ...pictures.map((src, index) => picture(src, boxes[index])),
    ...(product
      ? productItems(product)
      : [{ type: 'text', text: slogan, x: px(16), w: px(230), line: { height: 34 }, callBack: below(12) } as const]),
    ...(code
      ? [
          picture(code, [267, height - 96, 68, 68]),
          {
            type: 'text',
            text: '长按识别太阳码',
            x: px(269),
            w: px(78),
            font: { size: 18 },
            color: '#666666',
            callBack: below(6),
          } as const,
        ]
      : []),
  ]
  return { width: posterWidth, height: px(height), radius: 2, items, shown }
}
