/*
 * Turns raw values into the short texts that templates show. Templates pick a function of
 * `displayFilters` by its name. Times go through `formatTime` and amounts through the helpers for
 * rounding, while the rest is worked out here. Missing values give a placeholder or an empty text
 * in most filters, and several return text that isn't a number unchanged.
 */
import { formatAmount, toFixedRounded } from './amounts'
import { formatTime } from './server-time'

type Time = string | number | Date
type Maybe<T> = T | null | undefined

/**
 * The first sign is repeated at the end, since it spans the turn of the year. This allows an index
 * of 12 for late December.
 */
const starSigns = '魔羯 水瓶 双鱼 牡羊 金牛 双子 巨蟹 狮子 处女 天秤 天蝎 射手 魔羯'.split(' ')
/** Day of each month on which a new star sign begins. */
const signStarts = [20, 19, 21, 21, 21, 22, 23, 23, 23, 23, 22, 22]

/** Texts for more than 100 comments, each with the largest number of comments for which it is shown. */
const commentSteps: [number, string][] = [
  [200, '100+评论'],
  [500, '200+评论'],
  [1000, '500+评论'],
  [2000, '1000+评论'],
  [5000, '2000+评论'],
  [10000, '5000+评论'],
]

const inTenThousands = (count: number) => `${Math.floor(count / 10000)}万+`

/** Functions by which templates format a value, by their names. */
export const displayFilters = {
  // Fewer than 7 digits in a row don't match, so "12345" stays as it is.
  tel: (text: Maybe<string | number> = '') => String(text ?? '').replace(/(\d{3})\d*(\d{4})/, '$1****$2'),

  parseTime: (value: Maybe<Time>, format = 'YYYY-MM-DD') => formatTime(value, format),

  // Spreading the text counts a rare character as one letter, even if it takes two UTF-16 units.
  name(text: Maybe<string> = '') {
    const letters = [...String(text ?? '')]
    if (letters.length < 2) return text ?? ''
    if (letters.length === 2) return `${letters[0]}*`
    return letters[0] + (letters.length === 3 ? '*' : '**') + letters.at(-1)
  },

  currency(value: Maybe<number | string>, symbol = '', decimals = 2): string {
    const amount = Number.parseFloat(String(value))
    if (Number.isNaN(amount)) return formatAmount(value)
    if (amount === 0) return '0'
    // Rounds without the sign, so that the minus can precede the symbol: -1234.5 with "¥" and 1
    // decimal gives "-¥1,234.5".
    const [whole, fraction] = toFixedRounded(Math.abs(amount), decimals).split('.')
    // `\B` prevents a comma before the first digit, so 123456 becomes "123,456".
    const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',')
    return `${amount < 0 ? '-' : ''}${symbol}${grouped}${fraction ? `.${fraction}` : ''}`
  },

  star(date: Maybe<Time>) {
    const [month, day] = date ? formatTime(date, 'M D').split(' ').map(Number) : []
    // January 20 reaches the start day 20 and takes index 1, while January 19 takes index 0.
    // Without a valid date, `month` is `undefined` or 0, and the result is empty.
    return month ? `${starSigns[day >= signStarts[month - 1] ? month : month - 1]}座` : ''
  },

  status: <T>(key: string | number, map: Record<string | number, T>) => map[key] ?? '',

  sale: (count: Maybe<number | string>) => (Number(count) > 10000 ? inTenThousands(Number(count)) : count || '0'),

  comment(count: Maybe<number | string>) {
    const number = Number(count ?? 0)
    if (number <= 0) return '暂无评论'
    // Written as a negation so that `NaN` also ends here, which returns a text such as "1.2万"
    // unchanged.
    if (!(number > 100)) return count!
    return commentSteps.find(([most]) => number <= most)?.[1] ?? `${inTenThousands(number)}评论`
  },

  distance(value: Maybe<number | string>, unit: 'm' | 'km' = 'm') {
    const metres = Number(value) * (unit === 'km' ? 1000 : 1)
    if (Number.isNaN(metres)) return String(value ?? '')
    // Metres are rounded down, so 999.9 gives "999m" and never "1000m".
    return metres < 1000 ? `${Math.floor(metres)}m` : `${(metres / 1000).toFixed(1)}km`
  },

  serviceTime: (date: Time) => formatTime(date, 'YYYY年MM月DD日 A hh:mm').replace('AM', '上午').replace('PM', '下午'),
}
