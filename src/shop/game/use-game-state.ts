import { reactive } from 'vue'
import { PhoneError } from '@/kit/failure'
import { onOnline } from '@/kit/pages'

/**
 * State of a mini-game on the server. Responses usually contain the new totals, such as the amount of feed. If a
 * response lacks them, gets lost or arrives in the wrong order, all totals are loaded again.
 */
export function useGameState<Info extends object>(load: () => Promise<{ data: Info }>, onUpdate: () => void) {
  const state = reactive({}) as Partial<Info>
  let latestTurn = 0
  let shownTurn = 0

  async function updateState(loadTotals: () => Promise<Partial<Info>>): Promise<void> {
    const turn = ++latestTurn
    const totals = await loadTotals()
    if (turn < shownTurn) return refresh()
    shownTurn = turn
    Object.assign(state, totals)
    onUpdate()
  }
  const refresh = () => updateState(async () => (await load()).data)
  onOnline(() => void refresh().catch(() => {}))

  /** Runs an action that returns new totals. If one of them is missing, all totals are loaded again. */
  async function runAction(action: () => Promise<Partial<Info> | null | undefined>) {
    try {
      await updateState(async () => {
        const totals = (await action()) ?? {}
        const values = Object.values(totals)
        return values.length && values.every((total) => total != null) ? totals : (await load()).data
      })
    } catch (error) {
      if (error instanceof PhoneError) void refresh().catch(() => {})
      throw error
    }
  }

  return {
    state,
    refresh,
    runAction,
    /** Runs an action whose response contains no totals, then loads all totals. */
    runActionWithoutTotals: (action: () => Promise<unknown>) =>
      runAction(async () => {
        await action()
        return (await load()).data
      }),
  }
}
