import type { ServerReply } from './request/min-request'

/**
 * Adds default values to a response about something that always exists, such as a member's account. Services may leave
 * out empty fields, and a new member's whole account. Without the defaults, these would be shown as unknown ("--")
 * instead of 0.
 */
export const withDefaults =
  <None extends object>(none: None) =>
  <Row extends None>(response: ServerReply<Row | null>): ServerReply<Row> => ({
    ...response,
    data: { ...none, ...response.data } as Row,
  })

/**
 * Adds default values for figures that come together with the rows of a list, such as a balance. Use `isFirst` for the
 * first page of the first list only. Services may leave the figures out of all later responses, where a default of 0
 * would replace the known figures.
 */
export const withDefaultsOnFirstPage = <None extends object>(none: None, isFirst: boolean) =>
  withDefaults(isFirst ? none : ({} as None))
