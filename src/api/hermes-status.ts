/** How far a promotion has come, as all services number it. */
export const hermesStatuses = { announced: 2, running: 4 } as const
