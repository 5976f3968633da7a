/** An amount beside its ¥, the same on every page: 12.5 reads "12.50". */
export function cents(amount?: number | string | null): string {
  if (amount == null || amount === '' || Number.isNaN(amount)) return '--'
  const number = Number(amount)
  return Number.isNaN(number) ? String(amount) : number.toFixed(2)
}

/** With its ¥, and a minus before both: "-¥12.50". */
export const yuan = (amount?: number | string | null, symbol = '¥') =>
  cents(amount).replace(/^(-(?=\d))?/, `$1${symbol}`)
