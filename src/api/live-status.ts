/** How far a live has come. Blocks of retailer-made pages label a higher one "立即观看", though it can't be entered. */
export const liveStatuses = { announced: 1, running: 2, ended: 3 } as const
