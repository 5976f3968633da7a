/**
 * Beginning of the URL of every picture and film. For drawn pictures, the rest of the URL describes the picture. `?w=`
 * is the wanted width in px, which most bitmaps follow.
 */
export const pictureRootPath = '/sandbox-img/'

/**
 * Background colours of product pictures and of matching posters. Each top category has its own gradient, and so has
 * the shop's brand.
 */
export const tones = {
  fruit: ['#fff5e6', '#ffd9ae'],
  fresh: ['#f3faea', '#cbe8b8'],
  snack: ['#fff8df', '#ffe09a'],
  drink: ['#ebf8f3', '#b8e2d2'],
  clothes: ['#f1f4ff', '#c7d4fb'],
  bags: ['#fcf2ea', '#ebcdb6'],
  digital: ['#f2f5f9', '#c3cedf'],
  home: ['#f9f5ee', '#e0cfb6'],
  beauty: ['#fff2f5', '#ffc5d2'],
  baby: ['#f6f2ff', '#d6c6fa'],
  sport: ['#eaf6ff', '#aed8fb'],
  books: ['#f8f4e8', '#e2d3ab'],
  brand: ['#ff774d', '#ff2a1f'],
} as const

export type Tone = keyof typeof tones

export const emojiCodePointsOf = (emoji: string) =>
  [...emoji].map((character) => character.codePointAt(0)!.toString(16)).join('-')

/**
 * How a product picture shows the product. 0: whole; 1: close up; 2: three pieces; 3: on a stage; 4: as a portrait, for
 * people.
 */
export type ProductView = 0 | 1 | 2 | 3 | 4

/** Returns the URL of a product picture. `tint` is a colour such as "2b2b30" in which the product is drawn. */
export const productPictureUrl = (emoji: string, tone: Tone, view: ProductView = 0, tint = '') =>
  `${pictureRootPath}goods/${[emojiCodePointsOf(emoji), tone, view, tint].filter((part) => part !== '').join('_')}`

/** Returns the URL of an emoji's picture without a background. */
export const emojiPictureUrl = (emoji: string) => `${pictureRootPath}emoji/${emojiCodePointsOf(emoji)}`

export const filmUrl = (name: string) => `${pictureRootPath}film/${name}`

export const logoPictureUrl = (text: string, tone: Tone) => `${pictureRootPath}logo/${tone}_${encodeURIComponent(text)}`

/** Returns the URL of a label with a few words. Labels are laid on the top left corner of a product picture. */
export const cornerLabelUrl = (text: string, colour: string) =>
  `${pictureRootPath}mark/${colour.slice(1)}_${encodeURIComponent(text)}`

/** Returns the URL of a line icon. `name` is its name in the icon set "mingcute". */
export const iconPictureUrl = (name: string, colour = '#262626') => `${pictureRootPath}icon/${name}_${colour.slice(1)}`

/**
 * Colours of a poster's background, words and buttons. Looks of `makeSoftLook` match the product pictures of a
 * category, those of `makeLoudLook` attract attention.
 */
export interface Look {
  ground: readonly [string, string]
  ink: string
  accent: string
  isDark?: boolean
}

const makeSoftLook = (tone: Tone, ink: string, accent: string): Look => ({ ground: tones[tone], ink, accent })
const makeLoudLook = (from: string, to: string): Look => ({
  ground: [from, to],
  ink: '#ffffff',
  accent: to,
  isDark: true,
})

export const posterLooks = {
  fruit: makeSoftLook('fruit', '#8a3a06', '#f58220'),
  fresh: makeSoftLook('fresh', '#1f5a2b', '#4caf50'),
  snack: makeSoftLook('snack', '#7d4306', '#f0a020'),
  drink: makeSoftLook('drink', '#0f5546', '#2fae8e'),
  clothes: makeSoftLook('clothes', '#2d3a8c', '#6c80ee'),
  bags: makeSoftLook('bags', '#6b3517', '#c07a4c'),
  digital: makeSoftLook('digital', '#22364f', '#4a6d97'),
  home: makeSoftLook('home', '#5d4318', '#b08c52'),
  beauty: makeSoftLook('beauty', '#9a2248', '#f0608a'),
  baby: makeSoftLook('baby', '#50309e', '#9a78f0'),
  sport: makeSoftLook('sport', '#0c4a80', '#2f93e6'),
  books: makeSoftLook('books', '#5f4c0c', '#b0942e'),
  red: makeLoudLook('#ff6a4d', '#f0140a'),
  deepRed: makeLoudLook('#d9371c', '#c8140a'), // dark enough for small white letters
  orange: makeLoudLook('#ffb02e', '#ff6a13'),
  rose: makeLoudLook('#ff8fb0', '#f03a6e'),
  green: makeLoudLook('#5fce86', '#129a58'),
  blue: makeLoudLook('#5db4ff', '#2165f0'),
  purple: makeLoudLook('#a78bff', '#6a3df0'),
  night: makeLoudLook('#3a4370', '#171b36'),
} satisfies Record<string, Look>

export type PosterLook = keyof typeof posterLooks

/** Patterns behind the goods of a poster. "clear" has a transparent background. */
export const posterScenes = ['clear', 'plain', 'sun', 'rays', 'arch', 'hills'] as const
export type Scene = (typeof posterScenes)[number]

/** A drawn poster. Its shape decides its layout: a strip, a wide banner, a card or a tall poster. */
export interface Poster {
  /** Headline. If empty: the other words aren't shown either, except for the badge. */
  title: string
  text?: string
  /** Small label above the title. Strips and cards don't show it. */
  tag?: string
  button?: string
  /** Price or offer on a label beside the goods. */
  badge?: string
  /** Emojis that stand for the goods, the largest first. */
  emojis: string[]
  look: PosterLook
  scene?: Scene
  /** Width in rpx. */
  width?: number
  /** Height in rpx. */
  height?: number
}

export function posterPictureUrl(poster: Poster): string {
  const { look, scene = 'sun', width = 702, height = 300, emojis } = poster
  const { title, text = '', tag = '', button = '', badge = '' } = poster
  const parts = [look, scene, width, height, emojis.map(emojiCodePointsOf).join('+'), title, text, tag, button, badge]
  return `${pictureRootPath}poster/${parts.map(encodeURIComponent).join('_')}`
}

/**
 * Returns the URL of a background for the top of a page. Its lower end is transparent, so that it fades into the page's
 * colour.
 */
export const pageBackgroundUrl = (look: PosterLook, scene: Scene, height = 520) =>
  `${pictureRootPath}ground/${look}_${scene}_750_${height}`
