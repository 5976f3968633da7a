import { parseServerTime } from '@/utils/server-time'

/**
 * Returns the text for shoppers who want to leave the payment page, with the time left to pay. Without a deadline, the
 * text names no time.
 */
export function timeLeftText(deadline: string | undefined, now: number): { text: string; isOver: boolean } {
  if (!deadline) return { text: '您的订单尚未支付，请尽快支付', isOver: false }
  const minutes = Math.floor((parseServerTime(deadline) - now) / 60_000)
  if (parseServerTime(deadline) <= now) return { text: '您的订单已过期', isOver: true }
  return {
    text: `您的订单在${Math.floor(minutes / 60)}小时${minutes % 60}分钟内未支付将被取消,请尽快支付`,
    isOver: false,
  }
}
