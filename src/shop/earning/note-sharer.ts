import type { Sharer } from '@/api/checkout'
import { shareParam } from '@/api/common'
import type { Id } from '@/api/types'
import type { Query } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'

/**
 * Remembers whoever shared a page. Answers with what the share code of the page was made for, and with what names the
 * sharer's goods as soon as they are known.
 */
export async function noteSharer({ makerNum, shareUserId, shareCode, scene }: Query) {
  // A printed code holds no more than a share code.
  const shared = scene && JSON.parse((await shareParam({ shareCode: scene })).data.bizValue)
  const known = { makerNum: makerNum ?? shared?.makerNum, shareUserId: shareUserId ?? shared?.shareUserId, shareCode }
  if (known.makerNum) minCache.set('makerNum', known.makerNum)
  if (known.shareUserId) minCache.set('shareUserId', known.shareUserId)
  if (shareCode) minCache.set('shareCode', shareCode)

  const sharer: Sharer = { agentShareCode: shareCode, extField1: known.makerNum, extField3: known.shareUserId }
  const isShared = Object.values(sharer).some(Boolean)
  /** In a maker's shop window one shares many. Of two who shared the same goods, the later one counts. */
  function nameGoods(ids: (Id | undefined)[]) {
    if (!isShared) return
    const named = ids.filter((id) => id != null).map(String)
    const isSame = (other: Sharer) => fields.every((field) => String(other[field]) === String(sharer[field]))
    const known = minCache.get('sharers') ?? []
    const others = known
      .filter((other) => !isSame(other))
      .map((other) => ({ ...other, goods: other.goods.filter((id) => !named.includes(id)) }))
    const goods = [...new Set([...(known.find(isSame)?.goods ?? []), ...named])]
    minCache.set('sharers', [{ ...sharer, goods }, ...others.filter(({ goods }) => goods.length)].slice(0, mostSharers))
  }
  return { shared, nameGoods }
}

const mostSharers = 30
const fields = ['agentShareCode', 'extField1', 'extField3'] as const

/** Whoever shared goods has a part in the purchase of just these. */
export function sharerOf(ids: (Id | undefined)[]): Sharer {
  const found = (minCache.get('sharers') ?? []).find(({ goods }) => ids.some((id) => goods.includes(String(id))))
  const { goods: _, ...sharer } = found ?? { goods: [] }
  return sharer
}
