/** What is asked about a product: the shop, or those who have bought it. */
export const consultTypes = { consultation: 0, question: 1 } as const
