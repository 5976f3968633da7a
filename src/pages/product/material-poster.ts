import type { PosterPlan } from '@/shop/share/use-poster'
import { formatAmount } from '@/utils/amounts'
import type { PosterBox, PosterItem, PosterText } from '@/utils/picture'

/**
 * Converts the units of the layouts, in which the poster is 351 wide, to the units of the poster's plan. Font sizes are
 * already in the plan's units.
 */
const toPlanUnits = (units: number) => units * 2
export const posterWidth = toPlanUnits(351)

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
  /** Member who recommends the product, or whose shop window the poster is for. */
  sharer?: { picture?: string; name: string; words: string }
  /** Texts about the product. A poster for a shop window has a slogan instead. */
  product?: { text: string; price?: string | number; priceTag?: string }
  /** Picture of the code that opens the shared page. */
  code?: string
}

const slogan = '健康生活，由此开始！精选好物，每一件都匠心独运。提升生活品质，快来探索，开启你的健康生活新篇章'

const belowPrevious =
  (gap: number) =>
  ({ ey }: PosterBox) => ({ y: ey + toPlanUnits(gap) })

const pictureItem = (src: string, [x, y, w, h]: Box, r = 5): PosterItem => ({
  type: 'image',
  src,
  x: toPlanUnits(x),
  y: toPlanUnits(y),
  w: toPlanUnits(w),
  h: toPlanUnits(h),
  r: toPlanUnits(r),
})

/** Returns a text that ends where the sharer's picture begins, and that doesn't cover the shop's name. */
const sharerTextItem = (text: string, y: number, size: number, style: Partial<PosterText>): PosterText => ({
  type: 'text',
  text,
  x: toPlanUnits(120),
  y: toPlanUnits(y),
  w: toPlanUnits(184),
  font: { size, weight: style.font?.weight },
  color: style.color,
  line: { height: 30, num: 1 },
  textAlign: 'right',
})

function productItems({ text, price, priceTag }: NonNullable<MaterialPoster['product']>): PosterItem[] {
  const red = { color: '#FF0000', w: toPlanUnits(150) }
  const textItem: PosterItem = {
    type: 'text',
    text: text || '    ', // if there is no text, the spaces keep the height of the line
    x: toPlanUnits(16),
    w: toPlanUnits(240),
    font: { size: 28, weight: 'bold' },
    line: { height: 36, num: 2 },
    wordWrap: 'break-word',
    callBack: belowPrevious(10),
  }
  if (!price) return [textItem]
  const boldStyle = (size: number) => ({ ...red, font: { size, weight: 'bold' }, line: { height: 34 } }) as const
  // A price in points is a text, such as "50积分+9.9元".
  if (Number.isNaN(Number(price)))
    return [
      textItem,
      {
        type: 'text',
        text: String(price),
        x: toPlanUnits(16),
        ...boldStyle(40),
        w: toPlanUnits(245),
        callBack: belowPrevious(25),
      },
    ]
  return [
    textItem,
    { type: 'text', text: '¥', x: toPlanUnits(16), ...boldStyle(28), callBack: belowPrevious(25) },
    // The amount is on the same line as the "¥" sign.
    {
      type: 'text',
      text: formatAmount(price),
      x: toPlanUnits(25),
      ...boldStyle(56),
      w: undefined,
      callBack: belowPrevious(-22),
    },
    ...(priceTag
      ? [
          {
            type: 'text',
            text: priceTag,
            color: red.color,
            font: { size: 22 },
            line: { height: 34 },
            callBack: ({ ex, sy }: PosterBox) => ({ x: ex + toPlanUnits(6), y: sy + toPlanUnits(2) }),
          } as const,
        ]
      : []),
  ]
}

export function planMaterialPoster({ pictures, sharer, product, code }: MaterialPoster): PosterPlan {
  const { height, boxes, shown } = layouts[pictures.length - 1]
  const items: PosterItem[] = [
    pictureItem('icon.svg', [16, 16, 32, 32]),
    {
      type: 'text',
      text: 'Lumeno',
      x: toPlanUnits(56),
      y: toPlanUnits(24),
      font: { size: 28, weight: 'bold' },
      line: { height: 34 },
    },
    ...(sharer?.picture ? [pictureItem(sharer.picture, [311, 20, 24, 24], 50)] : []),
    ...(sharer
      ? [
          sharerTextItem(sharer.name, 17, 24, {}),
          sharerTextItem(sharer.words, 36, 18, { color: '#989FA7', font: { weight: 'bold' } }),
        ]
      : []),
    ...pictures.map((src, index) => pictureItem(src, boxes[index])),
    ...(product
      ? productItems(product)
      : [
          {
            type: 'text',
            text: slogan,
            x: toPlanUnits(16),
            w: toPlanUnits(230),
            line: { height: 34 },
            callBack: belowPrevious(12),
          } as const,
        ]),
    ...(code
      ? [
          pictureItem(code, [267, height - 96, 68, 68]),
          {
            type: 'text',
            text: '长按识别太阳码',
            x: toPlanUnits(269),
            w: toPlanUnits(78),
            font: { size: 18 },
            color: '#666666',
            callBack: belowPrevious(6),
          } as const,
        ]
      : []),
  ]
  return { width: posterWidth, height: toPlanUnits(height), radius: 2, items, shown }
}
