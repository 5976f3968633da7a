/**
 * States of a post. Only the author sees a post until it is approved. Closed posts can't be shared, and their page
 * doesn't offer to follow the author.
 */
export const postStatuses = { inReview: 1, approved: 2, refused: 3, closed: 4 } as const
/** Kinds of posts. Only posts by members have a link to their author's page. */
export const postTypes = { members: 2 } as const
export const attachmentTypes = { picture: 1, video: 2 } as const
/**
 * Lists of posts that a user has liked or saved. Without such a code, a request returns the posts that the user has
 * written.
 */
export const userPostLists = { liked: 2, saved: 4 } as const
export const postSorts = { newest: 0, hottest: 1 } as const

/**
 * States of the registration for an activity. The search has its own code for a closed registration, `closedInSearch`,
 * in requests and in responses.
 */
export const registrationPeriodStatuses = { toOpen: 1, open: 2, closed: 3, closedInSearch: 0 } as const
export const activityStatuses = { toCome: 1, running: 2, over: 3 } as const
/** Themes of activities, in this order: "所思", "所学", "所用", "所乐". */
export const activityThemes = { thinking: 1, learning: 2, using: 3, enjoying: 4 } as const
export const activityFees = { free: 1, paid: 2 } as const
export const activitySorts = { hottest: 1, newest: 3 } as const
/** States of a member's registration for an activity. */
export const registrationStatuses = { valid: 1, cancelled: 2 } as const
