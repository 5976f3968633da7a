/*
 * Mounts a button whose handler rejects, and follows the error through Vue's `errorHandler` to the
 * toast. The promises must be flushed first, since Vue passes on a rejection only after it has
 * settled.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { h } from 'vue'
import { PhoneError } from '@/kit/failure'
import { feedback } from '@/kit/feedback'
import { handleComponentError } from './failed-tap'

test('a tap whose request gets lost shows a toast, even if the page doesn’t handle the error', async () => {
  const onClick = () => Promise.reject(new PhoneError('request:fail'))
  const page = mount(() => h('button', { onClick }), { global: { config: { errorHandler: handleComponentError } } })
  await page.get('button').trigger('click')
  await flushPromises()
  expect(feedback.toast?.title).toContain('网络不给力')
})
