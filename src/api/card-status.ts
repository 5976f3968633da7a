/** Why a gift card or a picking card is of no use any more. */
export const cardStatuses = { used: 2, expired: 3 } as const
