import type { ReturnRecord } from '@/api/after-sale'
import { returnProgressSteps } from '@/api/codes/return'

/** Returns the index of the step that a return has reached, and the text for this step. */
export function currentRoad(record: Pick<ReturnRecord, 'roads'>) {
  const roads = record.roads ?? []
  const at = (stepIndex: number) => ({ place: Math.max(stepIndex, 0), title: roads[stepIndex]?.notes ?? '' })
  const isLit = (stepIndex: number) => !!roads[stepIndex]?.light
  for (const [stepIndex, { index }] of roads.entries()) {
    if (index === returnProgressSteps.ended && isLit(stepIndex)) return at(roads.length - 1)
    if (
      index === returnProgressSteps.handled &&
      isLit(stepIndex) &&
      stepIndex < roads.length - 1 &&
      !isLit(stepIndex + 1)
    )
      return at(roads.length - 2)
  }
  return at(roads.filter(({ light }) => light).length - 1)
}
