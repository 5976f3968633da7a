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

  async function showTotals(turn: number, totals: Partial<Info>): Promise<void> {
    if (turn < shownTurn) return refresh()
    shownTurn = turn
    Object.assign(state, totals)
    onUpdate()
  }
  const refresh = async () => showTotals(++latestTurn, (await load()).data)
  const reload = () => void refresh().catch(() => {})
  onOnline(reload)

  /** Runs an action that returns new totals. If one of them is missing, all totals are loaded again. */
  async function runAction(action: () => Promise<Partial<Info> | null | void>) {
    const turn = ++latestTurn
    try {
      const totals = (await action()) ?? {}
      const values = Object.values(totals)
      if (values.length && values.every((total) => total != null)) await showTotals(turn, totals)
      else reload()
    } catch (error) {
      if (error instanceof PhoneError) reload()
      throw error
    }
  }

  return { state, refresh, runAction }
}
