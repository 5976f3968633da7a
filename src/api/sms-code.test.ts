/*
 * Checks which URL each function of `sms-code` posts to, depending on the mode and the login. The
 * login is simulated by the `ut` entry of `minCache`, which outlasts a test, so each test sets or
 * deletes it before a call.
 */
import { expect, test, vi } from 'vitest'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { emailSmsSend, emailSmsVerifi, smsSend, smsVerifi } from './sms-code'

vi.mock('@/utils/encrypt-field', () => ({ encryptFields: async (data: object) => data }))

const post = vi.spyOn(minRequest, 'post').mockResolvedValue({ code: '0', data: null })

// Mode 2 leads a member to `logout/add` only if `mobile` is filled. Otherwise `smsSend` falls back
// to `login/add`.
test('the SMS code is requested without a mobile number if the member’s number isn’t loaded', async () => {
  minCache.set('ut', 'token')
  await smsSend({ scene: 4 }, 2)
  expect(post).toHaveBeenLastCalledWith('/membra-web/frontapi/captchas/mobile/login/add', { scene: 4 })
})

test.each([
  [smsSend, 3, 'captchas/mobile/add', 'captchas/mobile/add'],
  [smsSend, 1, 'captchas/mobile/add', 'captchas/mobile/login/add'],
  [smsSend, 2, 'captchas/mobile/add', 'captchas/mobile/logout/add'],
  [smsVerifi, 3, 'verifi/mobile/notlogin/universal/get', 'verifi/mobile/notlogin/universal/get'],
  [smsVerifi, 0, 'verifi/mobile/logout/get', 'verifi/mobile/login/get'],
  [emailSmsSend, 2, 'captchas/email/logout/add', 'captchas/email/login/add'],
  [emailSmsSend, 3, 'captchas/email/logout/add', 'captchas/email/add'],
  [emailSmsVerifi, 0, 'verifi/email/logout/get', 'verifi/email/login/get'],
])('%o in mode %i calls %s for a guest and %s for a member', async (call, mode, forGuest, forMember) => {
  // `mobile` must be filled here, or the row with `smsSend` in mode 2 would end at `login/add`.
  const data = { mobile: 'm', email: 'e', captchas: '123456', scene: 1 }
  minCache.delete('ut')
  await call(data, mode)
  minCache.set('ut', 'token')
  await call(data, mode)
  // The spy is never cleared, so only the last two calls belong to this row: first the guest's,
  // then the member's.
  expect(post.mock.calls.slice(-2).map(([url]) => url)).toEqual([
    `/membra-web/frontapi/${forGuest}`,
    `/membra-web/frontapi/${forMember}`,
  ])
})
