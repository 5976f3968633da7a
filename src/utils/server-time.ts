/** The shop's clock, Asia/Shanghai, which has no summer time. */
const shopOffset = 8 * 60 * 60 * 1000

const shopTime = /^(\d{4})[-/.](\d{1,2})(?:[-/.](\d{1,2}))?(?:[ T]+(\d{1,2}):(\d{1,2})(?::(\d{1,2}))?(?:\.\d+)?)?$/

/**
 * The moment, in ms, that a time of the server means: "2024-05-01 08:00:00" is told by the shop's clock, wherever
 * the phone is. Times in ms pass, also as text. Of a span ("10:00-12:00") its start. NaN for what is no time.
 */
export function serverTime(value?: string | number | Date): number {
  if (typeof value !== 'string') return Number(value)
  const text = value.trim().replace(/( \d+:[\d:]+) *[-~至] *\d+:[\d:]+$/, '$1') // or "-12:00" would be a zone
  if (/^-?\d{9,}$/.test(text)) return Number(text)
  const parts = shopTime.exec(text)
  if (!parts) return Date.parse(text)
  const [year, month, day = 1, hour = 0, minute = 0, second = 0] = parts
    .slice(1)
    .map((part) => part && Number(part)) as number[]
  return Date.UTC(year, month - 1, day, hour, minute, second) - shopOffset
}

export const twoDigits = (number: number) => String(number).padStart(2, '0')

const tokens: Record<string, (shopClock: Date) => string | number> = {
  YYYY: (date) => date.getUTCFullYear(),
  MM: (date) => twoDigits(date.getUTCMonth() + 1),
  M: (date) => date.getUTCMonth() + 1,
  DD: (date) => twoDigits(date.getUTCDate()),
  D: (date) => date.getUTCDate(),
  HH: (date) => twoDigits(date.getUTCHours()),
  hh: (date) => twoDigits(date.getUTCHours() % 12 || 12),
  mm: (date) => twoDigits(date.getUTCMinutes()),
  ss: (date) => twoDigits(date.getUTCSeconds()),
  A: (date) => (date.getUTCHours() < 12 ? 'AM' : 'PM'),
}

/** A time as the shop's clock shows it. Text in [brackets] stands as it is; what is no time gives an empty text. */
export function formatTime(value?: string | number | Date | null, format = 'YYYY-MM-DD HH:mm:ss'): string {
  const time = serverTime(value || '')
  if (Number.isNaN(time)) return ''
  const shopClock = new Date(time + shopOffset)
  return format.replace(/\[([^\]]*)]|YYYY|MM?|DD?|HH|hh|mm|ss|A/g, (token, text?: string) =>
    text === undefined ? String(tokens[token](shopClock)) : text,
  )
}

/** A time that is shown as the server tells it, unless that is in ms, or more than the wanted `format`. */
export const toldTime = (value?: string | number, format?: string) =>
  serverTime(value) === Number(value) || (format && /^\d{4}-\d\d-\d\d/.test(String(value)))
    ? formatTime(value, format)
    : String(value ?? '')
