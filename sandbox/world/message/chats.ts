import { randomBytes } from 'node:crypto'
import { day, hour, minute, now } from '../tools/clock'
import { storeById } from '../store/stores'
import { table } from '../tools/table'

interface ChatLine {
  isOwn: boolean
  text: string
  /** Picture of the goods that the message is about. */
  picture?: string
  sentAt: number
}

export interface Chat {
  /** Random id that opens the conversation. Nobody can guess it. */
  id: string
  /** Id of the member. Missing for guests. */
  memberId?: number
  /** Id of the store. 0 means the mall's own customer service. */
  storeId: number
  lines: ChatLine[]
  unreadCount: number
}

const makeChat = (storeId: number, memberId?: number): Chat => ({
  id: randomBytes(12).toString('hex'),
  memberId,
  storeId,
  lines: [],
  unreadCount: 0,
})

const greeting = '您好，我是小诺，很高兴为您服务。订单、配送、售后或优惠的问题，都可以直接问我～'

export const chats = table<Chat>('chats', () => [
  {
    ...makeChat(1002, 10001),
    unreadCount: 1,
    lines: [
      { isOwn: true, text: '你好，橙子今天能发货吗？', sentAt: now() - day - 20 * minute },
      { isOwn: false, text: '您好，下午4点前的订单当天发出，冷链配送，坏果包赔哦～', sentAt: now() - day },
    ],
  },
  {
    ...makeChat(0, 10001),
    lines: [
      { isOwn: false, text: greeting, sentAt: now() - 4 * day - hour },
      { isOwn: true, text: '发票怎么开？', sentAt: now() - 4 * day - minute },
      {
        isOwn: false,
        text: '订单完成后，在订单详情里点“申请开票”，电子发票通常24小时内开出。',
        sentAt: now() - 4 * day,
      },
    ],
  },
])

/** Returns the member's conversation with a store, or begins a new one. Guests always begin a new one. */
export function findOrStartChat(storeId: number, memberId?: number) {
  const earlier = memberId && chats.find((chat) => chat.memberId === memberId && chat.storeId === storeId)
  if (earlier) return earlier
  const chat = makeChat(storeId, memberId)
  chat.lines.push({ isOwn: false, text: greeting, sentAt: now() })
  chats.push(chat)
  return chat
}

export const chatPartnerNameOf = ({ storeId }: Pick<Chat, 'storeId'>) => storeById(storeId)?.name ?? 'Lumeno客服'
