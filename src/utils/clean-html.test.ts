/*
 * Checks which markup is plain enough to be returned unchanged while the sanitizer is missing, and
 * which yields an empty text.
 */
import { expect, test } from 'vitest'
import { cleanHtml } from './clean-html'

test.each([
  ['确定绑卡到当前手机号 <br>138吗？ <br/>绑定后不能解绑', true],
  ['一行<br />两行', true],
  ['<p>一行</p><br>两行', false],
  ['一<br onclick="act()">二', false],
  ['一<b<br>r onclick="act()">二', false],
])('before the HTML cleaner has loaded, %s is already shown: %s', (markup, isThere) => {
  expect(cleanHtml(markup)).toBe(isThere ? markup : '')
})
