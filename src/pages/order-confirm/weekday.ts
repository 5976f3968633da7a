import { serverTime } from '@/utils/server-time'

const hour = 3_600_000

/** Of a date as the shop's calendar has it. */
export const weekday = (date: string) => '日一二三四五六'[new Date(serverTime(date) + 8 * hour).getUTCDay()]
