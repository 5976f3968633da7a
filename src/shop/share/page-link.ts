import { shareUrlLink } from '@/api/common'

/** Returns a link to a page, for sending it to friends. */
export async function loadPageLink(path: string, query: object): Promise<string> {
  const fields = Object.entries(query).map(([name, value]) => `${name}=${value}`)
  const { data } = await shareUrlLink({ path, query: fields.join('&') })
  if (!data) throw new Error('no link to share')
  return data
}
