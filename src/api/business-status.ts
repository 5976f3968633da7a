/** Whether a store or a station serves now. One that says nothing does. */
export const businessStatuses = { resting: 0, open: 1 } as const
