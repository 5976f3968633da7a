import { reactive } from 'vue'

/**
 * What the server knows of a game. Every reply brings new totals: one that a later question has overtaken is no longer
 * true, and the server is asked for all of them.
 */
export function useGameState<Info extends object>(load: () => Promise<{ data: Info }>) {
  const state = reactive({}) as Partial<Info>
  let asked = 0
  let taken = 0

  async function take(ask: () => Promise<Partial<Info>>): Promise<void> {
    const turn = ++asked
    const totals = await ask()
    if (turn < taken) return refresh()
    taken = turn
    Object.assign(state, totals)
  }
  const refresh = () => take(async () => (await load()).data)

  return { state, take, refresh }
}
