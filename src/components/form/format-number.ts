/**
 * Replaces the full-width characters of Chinese keyboards by the usual ones, and "。" by a point: "１２。５" becomes "12.5".
 */
export const toPlainCharacters = (text: string): string => text.normalize('NFKC').replaceAll('。', '.')

/**
 * Cleans a number while it is being typed. Keeps digits, a leading minus and, if allowed, one decimal point.
 * - "40,5" becomes "40.5": a comma may be the decimal point.
 * - "1,234.50" becomes "1234.50": separators of thousands are removed.
 * - "1.234.5" becomes "1234.5", since the comma of "1,234" became a point before the rest was typed.
 * - "5-6" becomes "5": a minus after the first digit ends a positive number.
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

/**
 * Returns the digits of a text. If the text contains several numbers, such as a message with a code, only the first
 * number with exactly `length` digits is returned.
 */
export const digitsIn = (text: string, length: number | string): string =>
  text.match(/\d+/g)?.find((number) => number.length === Number(length)) ?? text.replace(/\D/g, '')

/**
 * Returns a mobile number in the shop's format of 11 digits, without country code and separators: "+86 138-0013-8000"
 * becomes "13800138000".
 */
export const formatMobile = (text: string): string =>
  (text.match(/(?:^|\D|86)(1\d\d[ -]?\d{4}[ -]?\d{4})(?!\d)/)?.[1] ?? text)
    .replace(/\D/g, '')
    .replace(/^(00)?86/, '')
    .slice(0, 11)
