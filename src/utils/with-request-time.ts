/**
 * Loads rows, and adds to each row when it was requested (`requestedAt`). A late response then doesn't undo what the
 * shopper has changed since.
 */
export async function withRequestTime<Row extends object, Reply extends { data?: Row[] | null }>(
  load: () => Promise<Reply & { data?: Row[] | null }>,
) {
  const requestedAt = Date.now()
  const response = await load()
  return { ...response, data: (response.data ?? []).map((row) => ({ ...row, requestedAt })) }
}
