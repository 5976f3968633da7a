import type { ServerReply } from './request/min-request'

/**
 * For what there always is, such as a member's account or what a search finds: services may leave out what there is none
 * of, and a newcomer's account as a whole. That is nothing unknown, which would read "--".
 */
export const orNone =
  <None extends object>(none: None) =>
  <Row extends None>(reply: ServerReply<Row | null>): ServerReply<Row> => ({
    ...reply,
    data: { ...none, ...reply.data } as Row,
  })
