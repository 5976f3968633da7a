/** How the goods of a store come to the shopper. */
export const salesChannels = { shipping: '110001', nearby: '110003' } as const
