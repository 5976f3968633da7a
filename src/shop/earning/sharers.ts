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
 * Stores the sharer. Returns `shared`, the data behind the printed code, if the query contains one, and `assignGoods`,
 * which assigns goods to the sharer. Call `assignGoods` before the shopper can buy the goods.
 */
export async function saveSharer({ makerNum, shareUserId, shareCode, scene }: Query) {
  // A printed code contains only a share code, by which the server finds the sharer.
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
   * Assigns goods to the sharer. `ids` should also contain the product's variants, since an order names only the
   * variant. If two people have shared the same goods, the later one counts.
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
 * Removes the buyer's own ids and share codes from a sharer, since nobody earns by their own purchases. Makers often
 * open their own links to check them, even on another phone.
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
 * Loads the buyer's own maker number, in case the buyer has opened a maker's link. The checkout compares the two, since
 * nobody earns by their own purchases.
 */
export function loadOwnMakerNumber(): void {
  const hasMakerAsSharer = minCache.get('sharers')?.some(({ extField1 }) => extField1)
  if (hasMakerAsSharer && minCache.get('ownMakerNum') === undefined)
    getMakerInfoByUserId().catch((error) => logUnlessRefused('own number', error))
}

/**
 * Returns the member who earns a commission for the purchase of these goods: the one who has shared one of them, or
 * else the one whose link was opened last.
 */
export function sharerOfGoods(ids: (Id | undefined)[]): Sharer {
  const sharers = (minCache.get('sharers') ?? [])
    .map(({ goods, ...sharer }) => ({ goods, sharer: withoutBuyer(sharer) }))
    .filter(({ sharer }) => Object.values(sharer).some(Boolean))
  const found = sharers.find(({ goods }) => ids.some((id) => goods.includes(String(id)))) ?? sharers[0]
  return found?.sharer ?? {}
}
