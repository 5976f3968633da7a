/** Returns "--" for an unknown figure, so that pages don't show 0. Returns any other figure as it is. */
export const dashIfUnknown = <Figure>(figure: Figure): Figure | '--' =>
  figure == null || figure === '' || Number.isNaN(figure) ? '--' : figure

/**
 * Returns an amount with a fixed number of decimals. Computers store 1.005 slightly too low, so a small correction
 * makes sure that it is rounded to 1.01.
 */
export const toFixedRounded = (amount: number, decimals = 2) => (amount * (1 + Number.EPSILON)).toFixed(decimals)

/** Rounds an amount to whole cents, since sums such as 0.1 + 0.2 aren't exact. */
export const roundYuan = (amount: number) => Number(toFixedRounded(amount))
/** Converts an amount to a whole number of cents. Amounts are added up and divided in cents. */
export const toCents = (yuan: number) => Math.round(yuan * 100)
/** Rounds an amount down to whole cents, since a fraction of a cent can't be paid. */
export const truncateToCents = (yuan: number) => Math.trunc(Number((yuan * 100).toFixed(6))) / 100

/** Returns an amount with two decimals and without "¥", such as "12.50" for 12.5. An unknown amount becomes "--". */
export function formatAmount(amount?: number | string | null): string {
  const number = Number(dashIfUnknown(amount))
  return Number.isNaN(number) ? String(dashIfUnknown(amount)) : toFixedRounded(number)
}

/** Returns an amount with its currency sign, such as "¥12.50" or "-¥12.50". */
export const formatPrice = (amount?: number | string | null, symbol = '¥') =>
  formatAmount(amount).replace(/^(-(?=\d))?/, `$1${symbol}`)
