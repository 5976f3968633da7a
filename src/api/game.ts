import { minRequest } from '@/utils/request/min-request'

/** The reward for browsing; `type` 1 chicken farm, 2 orchard. */
export const addJifen = (data: { type: number | '' }) => minRequest.post('/membra-web/frontapi/game/reward/add', data)
