import type { Id } from '@/api/types'

/** The order that this one is paid with, when several were merged. */
export function mergedInto({ parentOrderCode }: { parentOrderCode?: Id }): string | undefined {
  const code = String(parentOrderCode ?? '')
  return code === '0' || !code ? undefined : code
}
