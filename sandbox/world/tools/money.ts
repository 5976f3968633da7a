import { toCents } from '@/utils/amounts'

/**
 * Converts yuan to whole cents. In the sandbox, prices and the balances of gift cards are in yuan. Amounts that are
 * divided, or are on members' accounts, are in cents.
 */
export { toCents }
export const toYuan = (cents: number) => cents / 100

/** Rounds an amount in yuan to cents, since sums of decimals are slightly off: 0.1 + 0.2 gives 0.30000000000000004. */
export const roundYuan = (amount: number) => toYuan(toCents(amount))
export const totalYuan = (amounts: number[]) => roundYuan(total(amounts))

export const total = (amounts: number[]) => amounts.reduce((sum, amount) => sum + amount, 0)
export const totalPieces = (rows: { num: number }[]) => total(rows.map(({ num }) => num))

/**
 * Divides an amount in cents in proportion to the weights, so that the rounded parts add up to it. No part is larger
 * than its weight, unless the amount is larger than all weights together. Coupons and refunds rely on this, since they
 * subtract each part from its weight.
 */
export function divideByWeights(amount: number, weights: number[]) {
  let [rest, restWeight] = [amount, total(weights)]
  return weights.map((weight) => {
    const part = restWeight ? Math.round((rest * weight) / restWeight) : 0
    rest -= part
    restWeight -= weight
    return part
  })
}
