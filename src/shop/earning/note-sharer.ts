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
  function nameGoods(ids: (Id | undefined)[]) {
    if (!isShared) return
    // In a maker's shop window one shares many.
    const before = minCache.get('sharer')
    const isSame = before && fields.every((field) => String(before[field]) === String(sharer[field]))
    const named = ids.filter((id) => id != null).map(String)
    minCache.set('sharer', { ...sharer, goods: [...new Set([...(isSame ? before.goods : []), ...named])] })
  }
  return { shared, nameGoods }
}

const fields = ['agentShareCode', 'extField1', 'extField3'] as const

/** Whoever shared goods has a part in the purchase of just these. */
export function sharerOf(ids: (Id | undefined)[]): Sharer {
  const { goods = [], ...sharer } = minCache.get('sharer') ?? {}
  return ids.some((id) => goods.includes(String(id))) ? sharer : {}
}
