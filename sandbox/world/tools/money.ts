import { toCents } from '@/utils/cents'

/** Prices come and go in yuan. What is booked, shared out or compared is whole cents. */
export { toCents }
export const toYuan = (cents: number) => cents / 100

/** Without what the reckoning has left behind its cents: 0.1 + 0.2 is 0.3. */
export const roundYuan = (amount: number) => toYuan(toCents(amount))
export const totalYuan = (amounts: number[]) => roundYuan(total(amounts))

export const total = (amounts: number[]) => amounts.reduce((sum, amount) => sum + amount, 0)
/** How many pieces these rows are. */
export const totalNum = (rows: { num: number }[]) => total(rows.map(({ num }) => num))

/** Divides cents by weights, without losing one. None gets more than its weight, if the amount isn't more than all. */
export function spread(amount: number, weights: number[]) {
  let [rest, restWeight] = [amount, total(weights)]
  return weights.map((weight) => {
    const part = restWeight ? Math.round((rest * weight) / restWeight) : 0
    rest -= part
    restWeight -= weight
    return part
  })
}
