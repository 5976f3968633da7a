/*
 * Checks that `webPageUrl` decodes only a URL whose scheme is encoded, and that a param which is
 * itself a URL stays encoded, so that its `&d=2` doesn't become a param of the outer page.
 */
import { expect, test } from 'vitest'
import { webPageUrl } from './web-page-url'

const encode = encodeURIComponent

// The last row can't be decoded because of its trailing `%`.
test.each([
  [{ url: encode('https://a.test/x?to=1') }, 'https://a.test/x?to=1'],
  [{ url: encode('https://a.test/x'), a: '1', b: '' }, 'https://a.test/x?a=1'],
  [{ url: encode('https://a.test/x?to=1'), ids: ['1', '2'] }, 'https://a.test/x?to=1&ids[]=1&ids[]=2'],
  [
    { url: encode('https://a.test/x'), back: 'https://b.test/?c=1&d=2' },
    `https://a.test/x?back=${encode('https://b.test/?c=1&d=2')}`,
  ],
  [{ url: `https://a.test/x?back=${encode('/y?c=1&d=2')}` }, `https://a.test/x?back=${encode('/y?c=1&d=2')}`],
  [{ url: `${encode('https://a.test/')}%` }, `${encode('https://a.test/')}%`],
])('the web view with the parameters %o opens %s', (query, url) => {
  expect(webPageUrl(query)).toBe(url)
})
