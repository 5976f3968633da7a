/*
 * Makes up chat messages for a live room by chance. One draw decides whether anybody writes, and a
 * second one chooses between arriving, leaving, a remark on one of the room's goods and a general
 * saying.
 */
import { demoMemberProfiles, productAndSkuById, type LiveRoom } from '../world'

const randomItemOf = <One>(from: readonly One[]) => from[Math.floor(Math.random() * from.length)]

const sayings = [
  '主播今天状态真好',
  '这个我上次买过，回购第三次了',
  '能再讲一下发货时间吗？',
  '江浙沪几天能到呀',
  '有没有优惠券可以领',
  '第一次来，先关注一下',
  '上面那个还有货吗',
  '主播能拿近一点看看吗',
  '买给爸妈合适吗',
  '画面好清楚',
  '哈哈哈哈太真实了',
  '等了好久终于开播了',
  '讲得很细，学到了',
  '价格比我上周买的还便宜',
]
const aboutGoods = ['想看看', '讲讲', '还会补货吗？', '已经下单啦', '刚收到，很喜欢', '拍了两份']
const remarksBeforeName = new Set(['想看看', '讲讲'])

/**
 * Returns the next message of a simulated viewer, or `undefined` if nobody writes. `comes` is 1 if the viewer has just
 * arrived and -1 if the viewer leaves.
 */
export function nextBotMessage(room: LiveRoom) {
  // About 65% of the calls end here without a message.
  if (Math.random() > 0.35) return undefined
  const { id, nickname } = randomItemOf(demoMemberProfiles)
  const bot = { id, nickname, comes: 0 }
  // One draw serves all the limits below: 0.1 is an arrival, 0.15 a departure, 0.3 a remark on
  // goods and 0.7 a saying.
  const kind = Math.random()
  if (kind < 0.12) return { ...bot, text: randomItemOf(['来啦', '来晚了来晚了', '大家好']), comes: 1 }
  if (kind < 0.2) return { ...bot, text: randomItemOf(['先去忙啦，晚点看回放', '下单了，先撤']), comes: -1 }
  // Rooms without goods and ids that aren't found fall through to a general saying.
  const product = kind < 0.5 && room.productIds.length && productAndSkuById(randomItemOf(room.productIds))?.product
  if (!product) return { ...bot, text: randomItemOf(sayings) }
  const remark = randomItemOf(aboutGoods)
  return { ...bot, text: remarksBeforeName.has(remark) ? `${remark}${product.name}` : `${product.name}${remark}` }
}
