import { day, hour, now, timeText } from '../tools/clock'
import { table } from '../tools/table'

interface LoginRecord {
  memberId: number
  /** Login method as the member reads it, such as "密码登录". */
  way: string
  /** Data about the device, as JSON text from the app. */
  device: string
  ip: string
  at: number
}

const phone = { OS: 'Android 14', brand: 'Google', model: 'Pixel 8', loginAddress: '上海市浦东新区' }
const computer = { OS: 'Windows 11', loginAddress: '上海市' }

export const loginRecords = table<LoginRecord>('loginRecords', () =>
  Array.from({ length: 14 }, (_, index) => ({
    memberId: 10001,
    way: index % 3 ? '密码登录' : '验证码登录',
    device: JSON.stringify(index % 5 === 3 ? computer : phone),
    ip: `116.228.${89 + index}.14`,
    at: now() - (index * 2 + 1) * day - (index % 4) * hour,
  })),
)

/** Returns the member's logins grouped by day, latest first. */
export function loginRecordsByDay(memberId: number) {
  const own = loginRecords.filter((record) => record.memberId === memberId).toSorted((a, b) => b.at - a.at)
  const days = new Map<string, LoginRecord[]>()
  for (const record of own) {
    const date = timeText(record.at).slice(0, 10)
    days.set(date, [...(days.get(date) ?? []), record])
  }
  return [...days]
}
