import { readFileSync } from 'node:fs'
import { answerTo } from './chat/answers'
import { refuse, defineServices } from '../service'
import { chatPartnerNameOf, chats, findOrStartChat, now, timeText } from '../world'

const pageHtml = readFileSync(new URL('./chat/chat.html', import.meta.url), 'utf8')

/**
 * Returns a suggested message about the order or product from which the shopper has opened the chat. One tap sends it.
 */
function suggestedMessageFor({ order_code: order, card_picture: picture }: Record<string, string | undefined>) {
  if (order) return { text: `我想咨询订单${order}`, picture: '' }
  if (picture) return { text: '我想咨询这件商品', picture: /^https?:/.test(picture) ? picture : '' }
}

export const chatPagePath = '/chat-service/h5/chat'
export const chatLinePath = '/chat-service/line'

/**
 * Simulates the server of the company that runs the chat. Only the request for the page contains the member's login,
 * since the page's scripts run in a frame without cookies. Their messages name the conversation by its id instead.
 */
export default defineServices({
  [`GET ${chatPagePath}`]: ({ query, member }) => {
    const chat = findOrStartChat(Number(query.agentid ?? query.storeId) || 0, member?.id)
    chat.unreadCount = 0
    const lines = chat.lines.map(({ sentAt, ...line }) => ({ ...line, time: timeText(sentAt) }))
    const content = JSON.stringify({
      id: chat.id,
      name: chatPartnerNameOf(chat),
      lines,
      topic: suggestedMessageFor(query),
    })
    const html = pageHtml.replace('/* chat */ {}', () => content.replaceAll('<', '\\u003c'))
    return new Response(html, { headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' } })
  },

  [`POST ${chatLinePath}`]: ({ body }) => {
    const chat = chats.find(({ id }) => id === body.chat)
    const text = String(body.text ?? '').slice(0, 300)
    if (!chat || !text) throw refuse('会话已结束')
    chat.lines.push({ isOwn: true, text, picture: body.picture || undefined, sentAt: now() })
    const answer = answerTo(chat, text)
    chat.lines.push({ isOwn: false, text: answer, sentAt: now() })
    return answer
  },
})
