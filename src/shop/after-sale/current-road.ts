import type { ReturnRecord } from '@/api/after-sale'
import { roadSteps } from '@/api/codes/return'

/** Returns the index of the step that a return has reached, and the text for this step. */
export function currentRoad(record: Pick<ReturnRecord, 'roads'>) {
  const roads = record.roads ?? []
  const at = (place: number) => ({ place: Math.max(place, 0), title: roads[place]?.notes ?? '' })
  const isLit = (place: number) => !!roads[place]?.light
  for (const [place, { index }] of roads.entries()) {
    if (index === roadSteps.ended && isLit(place)) return at(roads.length - 1)
    if (index === roadSteps.handled && isLit(place) && place < roads.length - 1 && !isLit(place + 1))
      return at(roads.length - 2)
  }
  return at(roads.filter(({ light }) => light).length - 1)
}
