import { table } from '../tools/table'

/** Where members pick up what their neighbourhood has bought. */
export const stationChoices = table<{ memberId: number; stationId: number; chosenAt: number }>(
  'station-choices',
  () => [],
  { isKept: true },
)
