/*
 * Checks that `webAddress` decodes an encoded `url` and appends the other params: empty values are
 * dropped, arrays become repeated `ids[]` entries, and `&` joins them if the address already has a
 * query.
 */
import { expect, test } from 'vitest'
import { webAddress } from './web-address'

const encoded = encodeURIComponent

// The last row ends in a lone `%`, so decoding throws and the text stays encoded.
test.each([
  [{ url: encoded('https://a.test/x?to=1') }, 'https://a.test/x?to=1'],
  [{ url: encoded('https://a.test/x'), a: '1', b: '' }, 'https://a.test/x?a=1'],
  [{ url: encoded('https://a.test/x?to=1'), ids: ['1', '2'] }, 'https://a.test/x?to=1&ids[]=1&ids[]=2'],
  [
    { url: encoded('https://a.test/x'), back: 'https://b.test/?c=1&d=2' },
    `https://a.test/x?back=${encoded('https://b.test/?c=1&d=2')}`,
  ],
  [{ url: `https://a.test/x?back=${encoded('/y?c=1&d=2')}` }, `https://a.test/x?back=${encoded('/y?c=1&d=2')}`],
  [{ url: `${encoded('https://a.test/')}%` }, `${encoded('https://a.test/')}%`],
])('the web view with the parameters %o opens %s', (query, address) => {
  expect(webAddress(query)).toBe(address)
})
