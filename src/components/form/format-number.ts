/** Leaves a number as it is typed: digits, a minus in front and, if allowed, one point. A later minus ends it. */
export function formatNumber(text: string, allowDot = true): string {
  const isNegative = text.startsWith('-')
  const number = isNegative ? text : text.split('-')[0]
  const [whole, ...decimals] = number.replace(/[^\d.]/g, '').split('.')
  return (isNegative ? '-' : '') + whole + (allowDot && decimals.length ? '.' : '') + decimals.join('')
}
