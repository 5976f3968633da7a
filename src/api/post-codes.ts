/** Until it is approved, only its author sees a post. A closed one is neither shared nor its author followed from it. */
export const postStatuses = { inReview: 1, approved: 2, refused: 3, closed: 4 } as const
/** A member's leads to its author's page, others don't. */
export const postTypes = { members: 2 } as const
export const attachmentTypes = { picture: 1, video: 2 } as const
/** What a user has liked or kept, in place of what they have written. */
export const userPosts = { liked: 2, kept: 4 } as const
export const postOrders = { newest: 0, hottest: 1 } as const
