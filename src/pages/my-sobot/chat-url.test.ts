/*
 * Builds the chat URL and parses it back with `URL`, so the tests see parameters as a receiver
 * would read them, after decoding.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { minCache } from '@/utils/min-cache'
import { chatUrlFor } from './chat-url'

beforeEach(() => void minCache.set('appInfo', { channelCodes: ['110001', '110003'] }))

const chatParamsFor = (query: object) => Object.fromEntries(new URL(chatUrlFor(query)).searchParams)

test('the customer service chat’s URL has the app’s parameters, which the opening page can replace', () => {
  expect(chatParamsFor({})).toMatchObject({
    sysnum: '',
    optionId: '4',
    source: '4',
    channelCode: '["110001","110003"]',
  })
  // `toEqual` also proves what is absent: the blank `agentid` from the query and the blank `theme`
  // must not reach the URL at all.
  expect(chatParamsFor({ optionId: 2, channelCode: '110001', agentid: '' })).toEqual({
    sysnum: '',
    optionId: '2',
    time: '4',
    top_bar_flag: '1',
    title_flag: '3',
    source: '4',
    channelCode: '110001',
  })
})

test('parameters arrive unchanged in the customer service chat’s URL, whatever characters they contain', () => {
  const params = JSON.stringify({ storeName: '果园里 & 山野集 = 100%', logoUrl: 'https://a.test/?w=1&h=2#x' })
  const card_url = 'https://shop.test/#/product/detail?mpId=1&skuId=2'
  expect(chatParamsFor({ params, card_url, goods: [{ name: 'A&B' }] })).toMatchObject({
    params,
    card_url,
    goods: '[{"name":"A&B"}]',
  })
})

test('a configured URL of the customer service chat keeps the parameters that it already has', async () => {
  vi.stubEnv('VITE_CHAT_URL', 'https://chat.test/h5?lang=zh')
  vi.stubEnv('VITE_CHAT_TENANT', 'lumeno')
  // The environment is stubbed too late for modules that are already loaded. After the reset, the
  // dynamic import evaluates `chat-url` and its imports again, with the stubbed values.
  vi.resetModules()
  const { chatUrlFor } = await import('./chat-url')
  // The pattern has no end anchor because the default parameters follow `sysnum`.
  expect(chatUrlFor({})).toMatch(/^https:\/\/chat\.test\/h5\?lang=zh&sysnum=lumeno&/)
})
