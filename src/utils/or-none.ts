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

/** The same for figures that come along with rows: the first page tells them all, and what later ones leave out stays. */
export const orNoneAtFirst = <None extends object>(none: None, isFirst: boolean) =>
  orNone(isFirst ? none : ({} as None))
