/** Whether one can register for an activity. The search calls those that are closed 0, and is asked for them so. */
export const applyStatuses = { toOpen: 1, open: 2, closed: 3, closedInSearch: 0 } as const
export const activityStatuses = { toCome: 1, running: 2, over: 3 } as const
/** "所思", "所学", "所用", "所乐". */
export const activityThemes = { thinking: 1, learning: 2, using: 3, enjoying: 4 } as const
export const activityFees = { free: 1, paid: 2 } as const
export const activityOrders = { hottest: 1, newest: 3 } as const
/** Of a member's registration. */
export const registrationStatuses = { valid: 1, cancelled: 2 } as const
