/*
 * Checks the upload of an avatar as a data URL by a guest: a picture must come back byte for byte,
 * while HTML and an empty value must be refused.
 */
import { expect, it } from 'vitest'
import { app } from '../app'
import { newShopper } from '../testing'

const guest = newShopper()

it('an avatar can be uploaded as a data URL, but only if it is a picture', async () => {
  const upload = (file: string) =>
    guest.call('/api/frontapi/common/file/string/add', { method: 'POST', body: new URLSearchParams({ file }) })
  // The byte 255 never occurs in UTF-8, so the comparison fails if the content is turned into such
  // text on the way.
  const picture = Buffer.from([255, 216, 251, 239, 190])
  const { data } = await upload(`data:image/png;base64,${picture.toString('base64')}`)
  expect(Buffer.from(await (await app.request(data.url)).arrayBuffer())).toEqual(picture)
  expect((await upload('data:text/html;base64,PGI+')).code).not.toBe('0')
  expect((await upload('')).code).not.toBe('0')
})
