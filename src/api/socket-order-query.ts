import { connectSocket } from '@/kit/socket'
import { joinUrl } from '@/utils/join-url'
import { pause } from '@/utils/pause'
import { parseRecord } from '@/utils/request/json-text'
import { accessDomain } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { apiBaseUrl } from '@/utils/settings'
import { getDetailInfo } from './my-order'

const responseTimeout = 5000

interface OrderMessage {
  type: 'QUERY_ORDER'
  /**
   * State of the order. If the state is missing, 0 or empty, the service doesn't know the order yet. Any other value
   * means that the order can be read and paid.
   */
  data?: { orderCode: string; status?: string | number }
}

const socketUrl = () => joinUrl(accessDomain() ?? apiBaseUrl, '/oms-api/socketServer').replace(/^http/, 'ws')

/**
 * Asks for an order over a new connection. Returns the order, "silent" if there is no response, or "failed" if the
 * service doesn't know the order yet or the connection breaks.
 */
function queryOrderOnce(orderCode: string): Promise<OrderMessage | 'failed' | 'silent'> {
  return new Promise((resolve) => {
    const socket = connectSocket(socketUrl())
    const finish = (outcome: OrderMessage | 'failed' | 'silent') => {
      clearTimeout(silenceTimer)
      resolve(outcome)
      socket.close()
    }
    // A connection that never opens counts as silent, too.
    let silenceTimer = setTimeout(finish, responseTimeout, 'silent')
    socket.onOpen(async () => {
      await socket
        .send(JSON.stringify({ type: 'QUERY_ORDER', data: { orderCode } }))
        .catch((error: unknown) => console.error('socket-order-query', error))
      clearTimeout(silenceTimer)
      silenceTimer = setTimeout(finish, responseTimeout, 'silent')
    })
    socket.onMessage((text) => {
      const message = parseRecord<OrderMessage>(text)
      if (!message) console.error('socket-order-query', text)
      if (message?.type !== 'QUERY_ORDER') return
      const { data } = message
      finish(data?.status && sameId(data.orderCode, orderCode) ? message : 'failed')
    })
    socket.onError(() => finish('failed'))
  })
}

async function queryOrderBySocket(orderCode: string) {
  for (let attempt = 1; attempt <= 4; attempt++) {
    if (attempt > 1) await pause(1000)
    const message = await queryOrderOnce(orderCode).catch((error: unknown) =>
      console.error('socket-order-query', error),
    )
    if (message === 'silent') return
    if (message && message !== 'failed') return message
  }
}

async function loadOrderDetail(orderCode: string) {
  for (let attempt = 1; attempt <= 2; attempt++) {
    if (attempt > 1) await pause(1000)
    const response = await getDetailInfo({ orderCode, flag: 'fdpimcsr' }).catch(() => undefined)
    if (response?.data?.orderCode) return response
  }
}

/**
 * Waits until the order service knows an order that was just submitted. Returns whether this has failed, and the
 * response or an error.
 */
export default async function socketOrderQuery(orderCode: string): Promise<[failed: boolean, reply: unknown]> {
  const response = (await queryOrderBySocket(orderCode)) ?? (await loadOrderDetail(orderCode))
  return response ? [false, response] : [true, new Error('超次数')]
}
