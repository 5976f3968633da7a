/**
 * Difference in ms between the shop's time zone, Asia/Shanghai, and UTC. Times in ms from the summers of 1986 to 1991
 * are shown an hour early, since China had summer time then.
 */
const shopOffset = 8 * 60 * 60 * 1000

const shopTime = /^(\d{4})[-/.](\d{1,2})(?:[-/.](\d{1,2}))?(?:[ T]+(\d{1,2}):(\d{1,2})(?::(\d{1,2}))?(?:\.\d+)?)?$/

/**
 * Returns the time in ms that a text of the server stands for. A text such as "2024-05-01 08:00:00" is in the shop's
 * time zone, wherever the phone is. For a period such as "2024-05-01 10:00-12:00", returns its start. The result is
 * `NaN` if the text isn't a time.
 */
export function parseServerTime(value?: string | number | Date): number {
  if (typeof value !== 'string') return Number(value)
  const text = value.trim().replace(/( \d+:[\d:]+) *[-~至] *\d+:[\d:]+$/, '$1') // "-12:00" would be read as a time zone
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

/**
 * Formats a time in the shop's time zone. Text in [brackets] stays as it is. The result is empty if the value isn't a
 * time.
 */
export function formatTime(value?: string | number | Date | null, format = 'YYYY-MM-DD HH:mm:ss'): string {
  const time = parseServerTime(value || '')
  if (Number.isNaN(time)) return ''
  const shopClock = new Date(time + shopOffset)
  return format.replace(/\[([^\]]*)]|YYYY|MM?|DD?|HH|hh|mm|ss|A/g, (token, text?: string) =>
    text === undefined ? String(tokens[token](shopClock)) : text,
  )
}

/**
 * Returns a time as the server has written it. Times in ms are formatted. With a `format`, full dates are formatted as
 * well.
 */
export const formatServerTime = (value?: string | number, format?: string) =>
  parseServerTime(value) === Number(value) || (format && /^\d{4}-\d\d-\d\d/.test(String(value)))
    ? formatTime(value, format)
    : String(value ?? '')
