/** A figure as the server gives it, such as points. What isn't known is no 0. */
export const orUnknown = <Figure>(figure: Figure): Figure | '--' =>
  figure == null || figure === '' || Number.isNaN(figure) ? '--' : figure

/** 1.005 is stored a trifle too low and would lose its cent. */
export const rounded = (amount: number, decimals = 2) => (amount * (1 + Number.EPSILON)).toFixed(decimals)

/** Sums of amounts such as 0.1 + 0.2 carry a trifle. */
export const roundYuan = (amount: number) => Number(rounded(amount))
/** What is added up or shared out is whole cents. */
export const toCents = (yuan: number) => Math.round(yuan * 100)
/** What can be paid out of it: a fraction of a cent can't. */
export const cutYuan = (yuan: number) => Math.trunc(Number((yuan * 100).toFixed(6))) / 100

/** An amount beside its ¥, the same on every page: 12.5 reads "12.50". */
export function cents(amount?: number | string | null): string {
  const number = Number(orUnknown(amount))
  return Number.isNaN(number) ? String(orUnknown(amount)) : rounded(number)
}

/** With its ¥, and a minus before both: "-¥12.50". */
export const yuan = (amount?: number | string | null, symbol = '¥') =>
  cents(amount).replace(/^(-(?=\d))?/, `$1${symbol}`)
