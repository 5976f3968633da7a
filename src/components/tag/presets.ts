/**
 * Holds the looks of the shop's tags as data and finds one by its code and size. Small functions
 * and shared objects give related tags the same measures, and `tagPresets` maps each code to a
 * look. `findPreset` then lays the preset over `base`, and the measures for its kind and size over
 * both, so later values win. `tag-look.ts` turns the result into classes and styles, and some of
 * its choices depend on the kind or on the exact text of a colour.
 */
type TagKind =
  | 'tag'
  | 'coupon'
  | 'leaf'
  | 'price'
  | 'mark'
  | 'mooshine'
  | 'sort'
  | 'other'
  | 'status'
  | 'store'
  | 'product'
  | 'group'

/** Predefined look of a tag. All sizes are in rpx. */
export interface TagPreset {
  kind: TagKind
  text?: string
  /** Name of an icon before the text. */
  icon?: string
  /**
   * Any CSS background, also a gradient. For a plain tag, `tag-look.ts` takes the first hex colour
   * in it for the text, such as '#fe702c' from `hot`.
   */
  background?: string
  /**
   * White has to be written exactly as '#fff'. `tag-look.ts` compares the text to decide whether
   * the tag is solid and whether its background goes through `toBackground`.
   */
  color?: string
  width?: number
  minWidth?: number
  height?: number
  textSize?: number
  letterSpacing?: number
  /**
   * Becomes a border radius just for the kinds 'tag' and 'coupon'.
   */
  radius?: number
  /** Padding at the left and right. */
  padding?: number
}

const gradient = (degrees: number, from: string, to: string) => `linear-gradient(${degrees}deg, ${from}, ${to})`
const hot = gradient(90, '#fe702c', '#ff3b4a')
/**
 * Custom properties let the stylesheet decide these two colours. They belong together: a preset
 * with the `amber` background takes `onAmber` for its text, which also means that it doesn't count
 * as solid.
 */
const amber = 'var(--gold-ground)'
const onAmber = 'var(--on-gold)'

/**
 * The text is white unless a preset spreads the result and sets `color` after it, as
 * 'coupon--dpq--disable' does. The order matters, since the last value wins.
 */
const couponTag = (text: string, background: string): TagPreset => ({
  kind: 'tag',
  text,
  background,
  color: '#fff',
  minWidth: 84,
  height: 28,
  textSize: 20,
  radius: 4,
})
/**
 * Unlike `couponTag`, takes the text colour as an argument, since these backgrounds are mostly
 * pale. `tag-look.ts` also gives this kind the class 'cms-ground'.
 */
const leafTag = (text: string, background: string, color: string): TagPreset => ({
  kind: 'leaf',
  text,
  background,
  color,
  minWidth: 84,
  height: 30,
  textSize: 20,
})
/**
 * Sets no text: 'hermes' uses it as it is, while the 'addr--' presets each add their own.
 */
const address: TagPreset = {
  kind: 'tag',
  background: 'var(--pale-red)',
  color: 'var(--red)',
  minWidth: 48,
  height: 28,
  textSize: 20,
}
const square: TagPreset = { kind: 'tag', width: 28, height: 28, textSize: 20 }
/**
 * Borrows the kind, white text, text size and radius of a coupon tag. Each preset that spreads it
 * has to set its own text and background.
 */
const combo = { ...couponTag('', ''), minWidth: 56, height: 32 }
const priceTag = (text: string, background: string, color: string): TagPreset => ({
  kind: 'price',
  text,
  background,
  color,
  minWidth: 60,
  height: 24,
  textSize: 16,
})
/**
 * A fixed width equal to the height keeps the tag square, where a `minWidth` would let it grow
 * with its text.
 */
const sortTag = (text: string, background: string): TagPreset => ({
  kind: 'sort',
  text,
  background,
  color: '#fff',
  width: 32,
  height: 32,
  textSize: 24,
})
/**
 * This kind makes `isBare` false in `tag-look.ts`, so the text gets an element of its own within
 * the tag.
 */
const ribbonTag = (text: string, background: string): TagPreset => ({
  kind: 'mooshine',
  text,
  background,
  color: '#fff',
  width: 82,
  height: 82,
  textSize: 18,
})
/**
 * `size` is both width and height. A text size isn't set, so it is the 18 of `base`, also for the
 * largest stamp.
 */
const stampTag = (kind: TagKind, text: string, size: number, color: string): TagPreset => ({
  kind,
  text,
  color,
  width: size,
  height: size,
})

const red = '#f02020'
const grey = '#a6a6a6'

/**
 * Labels of the shop. Most names consist of a group and the pinyin initials of the text: "coupon--dpq" is "店铺券" (dian
 * pu quan).
 */
const tagPresets: Record<string, TagPreset> = {
  'hermes--zy': {
    kind: 'tag',
    text: '自营',
    background: gradient(270, '#ff774d', '#f00'),
    color: '#fff',
    minWidth: 42,
    letterSpacing: 1,
    radius: 3,
  },
  'hermes--ztt': { kind: 'tag', text: '自提团', background: hot, color: '#fff', minWidth: 60, radius: 3 },
  'hermes--kdt': {
    kind: 'tag',
    text: '快递团',
    background: gradient(90, '#0d6fde', '#236df8'),
    color: '#fff',
    minWidth: 60,
    radius: 3,
  },
  'hermes--mj': {
    kind: 'coupon',
    text: '满减',
    background: '#f00',
    color: '#fff',
    minWidth: 56,
    letterSpacing: 2,
    padding: 8,
  },
  'hermes--jj': {
    kind: 'mark',
    text: '减价',
    background: red,
    color: '#fff',
    minWidth: 76,
    height: 44,
    textSize: 24,
  },
  hermes: address,

  'coupon--dpq': couponTag('店铺券', '#ff7f4e'),
  'coupon--dpq--disable': { ...couponTag('店铺券', '#d9d9d9'), color: '#555' },
  'coupon--ptq': { ...couponTag('平台券', amber), color: onAmber },
  'coupon--ptq--disable': { ...couponTag('平台券', '#d9d9d9'), color: '#555' },
  'coupon--spq': leafTag('商品券', 'var(--pale-red)', 'var(--red)'),
  'coupon--spq--disable': leafTag('商品券', '#cccccc', '#555'),
  'coupon--yfq': leafTag('运费券', '#e5edfb', '#004ee0'),
  'coupon--yfq--disable': leafTag('运费券', '#cccccc', '#555'),

  'package--gd': { ...combo, text: '固定', background: amber, color: onAmber },
  'package--kx': { ...combo, text: '可选', background: '#ff7f4e' },

  'addr--mr': { ...address, text: '默认', background: '#f00', color: '#fff' },
  'addr--gs': { ...address, text: '公司' },

  new: { ...square, text: '新', background: 'rgb(255 160 0 / 12%)', color: 'var(--amber)' },
  hot: { ...square, text: '热', background: 'var(--pale-red)', color: 'var(--red)' },

  'live--zb': {
    kind: 'tag',
    text: '直播',
    icon: 'live',
    background: hot,
    color: '#fff',
    minWidth: 80,
    height: 34,
    textSize: 20,
    radius: 6,
  },

  'price--hyj': priceTag('会员价', '#262626', '#e4e6b3'),
  'price--msj': priceTag('秒杀价', '#d9363e', '#fff'),
  'price--tgj': priceTag('团购价', '#ffb02a', '#262626'),

  'sort--1': sortTag('1', gradient(135, '#ff774d', '#f00')),
  'sort--2': { ...sortTag('2', gradient(135, '#ffc832', '#ff8f2e')), color: onAmber },
  'sort--3': sortTag('3', gradient(135, '#7a4fd0', '#c92a5c')),
  'sort--4': sortTag('4', '#767676'),

  'card-status--kgq': ribbonTag('快过期', '#fa5051'),
  'card-status--xd': { ...ribbonTag('新到', '#feab00'), color: onAmber },
  'card-status--jxz': ribbonTag('进行中', '#04b854'),
  'card-status--dks': ribbonTag('待开始', '#ff7f4e'),
  'card-status--yjs': ribbonTag('已结束', '#767676'),

  'status--ybd': stampTag('status', '已绑定', 80, grey),
  'status--yqg': stampTag('status', '已抢光', 80, grey),
  'status--ygq': stampTag('status', '已过期', 80, grey),
  'status--ysy': stampTag('status', '已使用', 80, grey),
  'status--cg': stampTag('status', '成功', 80, 'var(--green)'),
  'status--sb': stampTag('status', '失败', 80, red),
  'store--ccpsfw': stampTag('store', '超出配送范围', 90, '#fff'),
  'store--xxz': stampTag('store', '休息中', 90, '#fff'),
  'store--cchdfw': stampTag('store', '超出活动范围', 90, '#fff'),
  'product--ysq': stampTag('product', '已售罄', 120, '#fff'),
  'product--yxj': stampTag('product', '已下架', 120, '#fff'),
  'group--ptcg': stampTag('group', '拼团成功', 100, red),

  'other--zg': {
    kind: 'other',
    text: '最高',
    background: '#4e4e4e',
    color: '#fff',
    width: 54,
    height: 32,
    textSize: 20,
    radius: 8,
  },
}

/**
 * Measures by kind and then by size, which replace those of the preset: 'product--ysq' is 120
 * wide, but 100 with 'sm' and 168 with 'lg'. A zero counts as a value too, so 'xl' turns the
 * `minWidth` of 56 and the `letterSpacing` of 2 of 'hermes--mj' into 0.
 */
const sizes: Partial<Record<TagKind, Record<string, Partial<TagPreset>>>> = {
  price: { lg: { minWidth: 76, height: 30, textSize: 20, radius: 3 } },
  coupon: {
    lg: { minWidth: 66, padding: 12, height: 28, textSize: 20, letterSpacing: 1, radius: 4 },
    xl: { minWidth: 0, padding: 16, height: 40, textSize: 24, letterSpacing: 0, radius: 4 },
  },
  store: { lg: { width: 100, height: 100 } },
  product: { sm: { width: 100, height: 100 }, lg: { width: 168, height: 168 } },
}

/**
 * Fills in what a preset leaves out, such as the height and text size of 'hermes--zy'.
 */
const base: TagPreset = { kind: 'tag', height: 26, textSize: 18, radius: 2 }

/**
 * Doesn't throw for an unknown code, which gives `base` alone, a tag without text. A size without
 * an entry, such as "h24", changes nothing here; `tag-look.ts` reads the height from it.
 */
export function findPreset(code: string, size: string): TagPreset {
  // Copies into a new object, so the shared presets stay as they are. The kind is read from this
  // merged copy, since it selects the sizes.
  const preset = { ...base, ...tagPresets[code] }
  return { ...preset, ...sizes[preset.kind]?.[size] }
}
