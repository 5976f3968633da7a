/**
 * For what there always is, such as a member's account or what a search finds: services may leave out what there is none
 * of, and a newcomer's account as a whole. That is nothing unknown, which would read "--".
 */
export const orNone =
  <Row extends object>(none: Partial<Row>) =>
  <Reply extends { data: Row }>(reply: Reply): Reply => ({ ...reply, data: { ...none, ...reply.data } })
