import type { ServerReply } from './request/min-request'

/**
 * Adds default values to a response about something that always exists, such as a member's account, since services may
 * leave out empty fields. Otherwise, these would be shown as unknown ("--") instead of 0.
 */
export const withDefaults =
  <None extends object>(none: None) =>
  <Row extends None>(response: ServerReply<Row | null>): ServerReply<Row> => ({
    ...response,
    data: { ...none, ...response.data } as Row,
  })

/**
 * Adds default values for figures that come with the rows of a list, such as a balance, but only to the list's first
 * page (`isFirst`). Services may leave the figures out of later responses, where a default of 0 would replace the known
 * figures.
 */
export const withDefaultsOnFirstPage = <None extends object>(none: None, isFirst: boolean) =>
  withDefaults(isFirst ? none : ({} as None))
