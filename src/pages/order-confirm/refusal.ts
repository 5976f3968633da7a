import type { ServerReply } from '@/utils/request/min-request'

export type Refusal = Partial<ServerReply> & { isOfSubmission?: boolean }

/** The server has said no. After anything else nobody knows whether it has done what it was asked. */
export const isRefusal = (error: unknown): error is Refusal => (error as Refusal | undefined)?.code !== undefined

/** Something has answered, a gateway or a service that has broken down, and can't tell what has become of it. */
export const isUnclear = (error: unknown) => !(error instanceof Error) && !isRefusal(error)
