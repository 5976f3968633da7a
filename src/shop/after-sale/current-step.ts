import type { ReturnRecord } from '@/api/after-sale'
import { returnProgressSteps } from '@/api/codes/return'

/** Returns the index of the step that a return has reached, and the text for this step. */
export function currentStepOf(record: Pick<ReturnRecord, 'roads'>) {
  const roads = record.roads ?? []
  const stepAt = (stepIndex: number) => ({ reachedIndex: Math.max(stepIndex, 0), title: roads[stepIndex]?.notes ?? '' })
  const isReached = (stepIndex: number) => !!roads[stepIndex]?.light
  for (const [stepIndex, { index }] of roads.entries()) {
    if (index === returnProgressSteps.ended && isReached(stepIndex)) return stepAt(roads.length - 1)
    if (
      index === returnProgressSteps.handled &&
      isReached(stepIndex) &&
      stepIndex < roads.length - 1 &&
      !isReached(stepIndex + 1)
    )
      return stepAt(roads.length - 2)
  }
  return stepAt(roads.filter(({ light }) => light).length - 1)
}
