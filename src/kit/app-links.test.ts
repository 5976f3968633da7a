/*
 * Sends links of several forms through a mocked `appUrlOpen` listener and checks the path and
 * query that the handler receives.
 */
import { expect, test, vi } from 'vitest'
import { onAppLink } from './app-links'

/**
 * `vi.mock` factories run before the imports, so what they share with the test has to be hoisted
 * too.
 */
const { phone } = vi.hoisted(() => ({ phone: { openLink: (_link: { url: string }) => {} } }))
vi.mock('./shell', () => ({ Capacitor: { isNativePlatform: () => true } }))
vi.mock('@capacitor/app', () => ({
  App: { addListener: (_event: 'appUrlOpen', handler: typeof phone.openLink) => (phone.openLink = handler) },
}))

test('reads the query of a link that opens the app, whatever the link’s form', async () => {
  const handler = vi.fn()
  onAppLink(handler)
  await vi.waitFor(() => expect(phone.openLink).toBeTypeOf('function'))
  const receivedLink = (url: string) => (phone.openLink({ url }), handler.mock.lastCall?.[0])
  await vi.waitFor(() => expect(receivedLink('varnel://?shareCode=a')).toEqual({ path: '', query: { shareCode: 'a' } }))
  // Without a question mark, the text up to "=" can't be the path, so everything after the scheme
  // is read as the query.
  expect(receivedLink('varnel://shareCode=b&paramId=1').query).toEqual({ shareCode: 'b', paramId: '1' })
  expect(receivedLink('https://shop.example/?shareCode=c#/index').query).toEqual({ shareCode: 'c' })
  // The text after the comma must not end up in `shareCode`.
  expect(receivedLink('https://shop.example/?shareName=小明&shareCode=d7,快来看').query).toEqual({
    shareName: '小明',
    shareCode: 'd7',
  })
  expect(receivedLink('allinpaysdk://code=success&errmsg=').query).toEqual({ code: 'success', errmsg: '' })
})
