import type { Sharer } from '@/api/checkout'
import { shareParam } from '@/api/common'
import { getMakerInfoByUserId } from '@/api/maker'
import type { Id } from '@/api/types'
import type { Query } from '@/kit/pages'
import { noteFailure } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { recordIn } from '@/utils/request/json-text'
import { mendAnswer } from '@/utils/request/mend-answer'
import { sameId } from '@/utils/same-id'
import { isOwnId } from '../people/own-id'

interface Shared {
  mpId?: Id
  pageType?: number
  makerNum?: Id
  shareUserId?: Id
}
async function sharedBy(shareCode: string): Promise<Shared> {
  const { bizValue } = (await shareParam({ shareCode })).data
  return recordIn(bizValue) ?? { mpId: bizValue }
}

/**
 * Remembers whoever shared a page. Answers with what the share code of the page was made for, and with what names the
 * sharer's goods as soon as they are known.
 */
export async function noteSharer({ makerNum, shareUserId, shareCode, scene }: Query) {
  // A printed code holds no more than a share code.
  const shared = scene ? await sharedBy(scene) : undefined
  const known = mendAnswer({
    makerNum: makerNum ?? shared?.makerNum,
    shareUserId: shareUserId ?? shared?.shareUserId,
    shareCode,
  })
  for (const name of ['makerNum', 'shareUserId'] as const) {
    if (known[name]) minCache.set(name, String(known[name]))
    else if (scene) minCache.delete(name) // the one before has no part in this code
  }
  if (shareCode) minCache.set('shareCode', shareCode)

  const sharer: Sharer = { agentShareCode: shareCode, extField1: known.makerNum, extField3: known.shareUserId }
  const isShared = Object.values(sharer).some(Boolean)
  /** In a maker's shop window one shares many. Of two who shared the same goods, the later one counts. */
  function nameGoods(ids: (Id | undefined)[]) {
    if (!isShared) return
    const named = ids.filter((id) => id != null).map(String)
    const isSame = (other: Sharer) => fields.every((field) => sameId(other[field], sharer[field]))
    const known = minCache.get('sharers') ?? []
    const others = known
      .filter((other) => !isSame(other))
      .map((other) => ({ ...other, goods: other.goods.filter((id) => !named.includes(id)) }))
    const goods = [...new Set([...(known.find(isSame)?.goods ?? []), ...named])]
    minCache.set('sharers', [{ ...sharer, goods }, ...others].slice(0, mostSharers))
  }
  nameGoods([])
  return { shared, nameGoods }
}

const mostSharers = 30
const fields = ['agentShareCode', 'extField1', 'extField3'] as const

/** Nobody invites themselves, though makers open their own links to see them, also on a phone that hasn't made them. */
function withoutBuyer({ agentShareCode: code, extField1: makerNum, extField3: userId }: Sharer): Sharer {
  // Earlier versions have kept a number.
  const isOwnNumber = !!makerNum && sameId(makerNum, minCache.get('ownMakerNum'))
  const isOwn = isOwnId(userId)
  const isOwnCode = isOwnNumber || isOwn || minCache.get('ownShareCodes')?.includes(code ?? '')
  return {
    agentShareCode: isOwnCode ? undefined : code,
    extField1: isOwnNumber ? undefined : makerNum,
    extField3: isOwn ? undefined : userId,
  }
}

/** For a checkout on a new phone, which has still to learn by which number the buyer leads others here. */
export function askOwnNumber(): void {
  const isMakers = minCache.get('sharers')?.some(({ extField1 }) => extField1)
  if (isMakers && minCache.get('ownMakerNum') === undefined)
    getMakerInfoByUserId().catch((error) => noteFailure('own number', error))
}

/** Whoever shared one of the goods has a part in the purchase; where nobody has, whose link was opened last. */
export function sharerOf(ids: (Id | undefined)[]): Sharer {
  const sharers = (minCache.get('sharers') ?? [])
    .map(({ goods, ...sharer }) => ({ goods, sharer: withoutBuyer(sharer) }))
    .filter(({ sharer }) => Object.values(sharer).some(Boolean))
  const found = sharers.find(({ goods }) => ids.some((id) => goods.includes(String(id)))) ?? sharers[0]
  return found?.sharer ?? {}
}
