/** Leaves a number as it is typed: digits, a minus in front and, if allowed, one point. A later minus ends it. */
export function formatNumber(text: string, allowDot = true): string {
  const isNegative = text.startsWith('-')
  const number = isNegative ? text : text.split('-')[0]
  const [whole, ...decimals] = number.replace(/[^\d.]/g, '').split('.')
  return (isNegative ? '-' : '') + whole + (allowDot && decimals.length ? '.' : '') + decimals.join('')
}

/** A mobile number as the shop keeps it, whatever it was copied from: "+86 138-0013-8000" is 13800138000. */
export const formatMobile = (text: string): string =>
  text
    .replace(/\D/g, '')
    .replace(/^(00)?86/, '')
    .slice(0, 11)
