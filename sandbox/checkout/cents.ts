/** Sums of a checkout are whole cents; prices come and go in yuan. */
export const cents = (yuan: number) => Math.round(yuan * 100)
export const yuan = (cents: number) => cents / 100

export const total = (amounts: number[]) => amounts.reduce((sum, amount) => sum + amount, 0)

/** Divides an amount by weights, without losing a cent. None gets more than its weight, if the amount isn't more than all. */
export function spread(amount: number, weights: number[]) {
  let [rest, restWeight] = [amount, total(weights)]
  return weights.map((weight) => {
    const part = restWeight ? Math.round((rest * weight) / restWeight) : 0
    rest -= part
    restWeight -= weight
    return part
  })
}
