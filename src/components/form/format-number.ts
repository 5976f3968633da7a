/** Chinese keyboards write full-width characters, which are the same ones. "。" is a point. */
export const plainSigns = (text: string): string => text.normalize('NFKC').replaceAll('。', '.')

/**
 * Leaves a number as it is typed: digits, a minus in front and, if allowed, one point. A later minus ends it. A comma is a
 * point, too (40,5), unless it parts the thousands (1,234.50), even if it was made a point while that was being typed.
 */
export function formatNumber(text: string, allowDot = true): string {
  const isNegative = text.startsWith('-')
  const number = isNegative ? text : text.split('-')[0]
  const [whole, ...decimals] = number
    .replace(/[^\d.,]/g, '')
    .replace(/[.,](?=\d{3}[.,])|,(?=\d{3}$)/g, '')
    .split(/[.,]/)
  return (isNegative ? '-' : '') + whole + (allowDot && decimals.length ? '.' : '') + decimals.join('')
}

/** The digits of a text: those of the number that has just this length, if other numbers stand beside it. */
export const digitsIn = (text: string, length: number | string): string =>
  text.match(/\d+/g)?.find((number) => number.length === Number(length)) ?? text.replace(/\D/g, '')

/** A mobile number as the shop keeps it, whatever it was copied from: "+86 138-0013-8000" is 13800138000. */
export const formatMobile = (text: string): string =>
  (text.match(/(?:^|\D|86)(1\d\d[ -]?\d{4}[ -]?\d{4})(?!\d)/)?.[1] ?? text)
    .replace(/\D/g, '')
    .replace(/^(00)?86/, '')
    .slice(0, 11)
