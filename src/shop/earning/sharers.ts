import type { Sharer } from '@/api/checkout'
import { shareParam } from '@/api/common'
import { getMakerInfoByUserId } from '@/api/maker'
import type { Id } from '@/api/types'
import type { Query } from '@/kit/pages'
import { logUnlessRefused } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { parseRecord } from '@/utils/request/json-text'
import { normalizeResponse } from '@/utils/request/normalize-response'
import { sameId } from '@/utils/same-id'
import { isOwnId } from '../people/own-id'

interface Shared {
  mpId?: Id
  pageType?: number
  makerNum?: Id
  shareUserId?: Id
}
async function loadSharedData(shareCode: string): Promise<Shared> {
  const { bizValue } = (await shareParam({ shareCode })).data
  return parseRecord(bizValue) ?? { mpId: bizValue }
}

/**
 * Stores the person whose link or printed code has led the shopper here, since this person may earn a commission.
 * Returns two values: `shared`, the data behind the printed code, if the query contains one, and `assignGoods`, a
 * function that assigns goods to this person. Call `assignGoods` before the shopper can buy the goods.
 */
export async function saveSharer({ makerNum, shareUserId, shareCode, scene }: Query) {
  // Loads the data of the person who has shared a printed code. The printed code itself contains only a share code, by
  // which the server finds these data.
  const shared = scene ? await loadSharedData(scene) : undefined
  const sharerData = normalizeResponse({
    makerNum: makerNum ?? shared?.makerNum,
    shareUserId: shareUserId ?? shared?.shareUserId,
    shareCode,
  })
  for (const name of ['makerNum', 'shareUserId'] as const) {
    if (sharerData[name]) minCache.set(name, String(sharerData[name]))
    else if (scene) minCache.delete(name) // removes an earlier link's value, since the printed code contains none
  }
  if (shareCode) minCache.set('shareCode', shareCode)

  const sharer: Sharer = {
    agentShareCode: shareCode,
    extField1: sharerData.makerNum,
    extField3: sharerData.shareUserId,
  }
  const isShared = Object.values(sharer).some(Boolean)
  /**
   * Assigns goods to the sharer (the person whose link has led the shopper here), in addition to those assigned before.
   * `ids` should also contain the product's variants, since an order names only the variant. If two people have shared
   * the same goods, the later one counts.
   */
  function assignGoods(ids: (Id | undefined)[]) {
    if (!isShared) return
    const newIds = ids.filter((id) => id != null).map(String)
    const isSameSharer = (other: Sharer) => sharerFields.every((field) => sameId(other[field], sharer[field]))
    const savedSharers = minCache.get('sharers') ?? []
    const others = savedSharers
      .filter((other) => !isSameSharer(other))
      .map((other) => ({ ...other, goods: other.goods.filter((id) => !newIds.includes(id)) }))
    const goods = [...new Set([...(savedSharers.find(isSameSharer)?.goods ?? []), ...newIds])]
    minCache.set('sharers', [{ ...sharer, goods }, ...others].slice(0, maxSharers))
  }
  assignGoods([])
  return { shared, assignGoods }
}

const maxSharers = 30
const sharerFields = ['agentShareCode', 'extField1', 'extField3'] as const

/**
 * Removes the buyer's own ids and share codes from a sharer, the person whose link has led the shopper here. Nobody
 * earns money by their own purchases, but makers often open their own links to check them, even on another phone than
 * the one on which they created them.
 */
function withoutBuyer({ agentShareCode: code, extField1: makerNum, extField3: userId }: Sharer): Sharer {
  const isOwnNumber = !!makerNum && sameId(makerNum, minCache.get('ownMakerNum'))
  const isOwn = isOwnId(userId)
  const isOwnCode = isOwnNumber || isOwn || minCache.get('ownShareCodes')?.includes(code ?? '')
  return {
    agentShareCode: isOwnCode ? undefined : code,
    extField1: isOwnNumber ? undefined : makerNum,
    extField3: isOwn ? undefined : userId,
  }
}

/**
 * Loads the buyer's own number as a maker (a member who earns by recommending goods). This is needed only if the buyer
 * has opened a maker's link, and if the number isn't known yet, such as on a new phone. The checkout compares the two
 * numbers, since nobody earns by their own links.
 */
export function loadOwnMakerNumber(): void {
  const hasMakerAsSharer = minCache.get('sharers')?.some(({ extField1 }) => extField1)
  if (hasMakerAsSharer && minCache.get('ownMakerNum') === undefined)
    getMakerInfoByUserId().catch((error) => logUnlessRefused('own number', error))
}

/**
 * Returns the person who earns a commission for the purchase of these goods. This is the person who has shared one of
 * these goods or, if nobody has, the person whose link was opened last. The buyer's own links don't count.
 */
export function sharerOfGoods(ids: (Id | undefined)[]): Sharer {
  const sharers = (minCache.get('sharers') ?? [])
    .map(({ goods, ...sharer }) => ({ goods, sharer: withoutBuyer(sharer) }))
    .filter(({ sharer }) => Object.values(sharer).some(Boolean))
  const found = sharers.find(({ goods }) => ids.some((id) => goods.includes(String(id)))) ?? sharers[0]
  return found?.sharer ?? {}
}
