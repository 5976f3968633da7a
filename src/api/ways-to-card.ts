/** How an equity card is had: by money that was spent or by points, once there are enough of them. */
export const waysToCard = { free: 1, bought: 2, bySpending: 3, byPoints: 4 } as const
