/** Until it is approved, only its author sees a post. A closed one is neither shared nor its author followed from it. */
export const postStatuses = { inReview: 1, approved: 2, refused: 3, closed: 4 } as const
/** A member's leads to its author's page, others don't. */
export const postTypes = { members: 2 } as const
export const attachmentTypes = { picture: 1, video: 2 } as const
/** What a user has liked or kept, in place of what they have written. */
export const userPosts = { liked: 2, kept: 4 } as const
export const postOrders = { newest: 0, hottest: 1 } as const

/** Whether one can register for an activity. The search calls those that are closed 0, and is asked for them so. */
export const applyStatuses = { toOpen: 1, open: 2, closed: 3, closedInSearch: 0 } as const
export const activityStatuses = { toCome: 1, running: 2, over: 3 } as const
/** "所思", "所学", "所用", "所乐". */
export const activityThemes = { thinking: 1, learning: 2, using: 3, enjoying: 4 } as const
export const activityFees = { free: 1, paid: 2 } as const
export const activityOrders = { hottest: 1, newest: 3 } as const
/** Of a member's registration. */
export const registrationStatuses = { valid: 1, cancelled: 2 } as const
