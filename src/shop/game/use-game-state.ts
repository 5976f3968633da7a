import { reactive } from 'vue'
import { PhoneError } from '@/kit/failure'
import { onOnline } from '@/kit/pages'

/**
 * What the server knows of a game. Every answer brings new totals: of one that a later question has overtaken, or that
 * got lost, nobody knows what is still true, and the server is asked for all of them. `follow` hears of each change.
 */
export function useGameState<Info extends object>(load: () => Promise<{ data: Info }>, follow: () => void) {
  const state = reactive({}) as Partial<Info>
  let asked = 0
  let taken = 0

  async function show(ask: () => Promise<Partial<Info>>): Promise<void> {
    const turn = ++asked
    const totals = await ask()
    if (turn < taken) return refresh()
    taken = turn
    Object.assign(state, totals)
    follow()
  }
  const refresh = () => show(async () => (await load()).data)
  onOnline(() => void refresh().catch(() => {}))

  /** Does something that changes totals. Those that its answer leaves out are asked for. */
  async function take(act: () => Promise<Partial<Info> | null | undefined>) {
    try {
      await show(async () => {
        const totals = (await act()) ?? {}
        const told = Object.values(totals)
        return told.length && told.every((total) => total != null) ? totals : (await load()).data
      })
    } catch (error) {
      if (error instanceof PhoneError) void refresh().catch(() => {})
      throw error
    }
  }

  return {
    state,
    refresh,
    take,
    /** The same for what answers without totals. */
    takeUntold: (act: () => Promise<unknown>) =>
      take(async () => {
        await act()
        return (await load()).data
      }),
  }
}
