import { getCollageGoods, getCollageInfo, type CollageGoods, type CollageGroup } from '@/api/collage'
import { reloadAt, useHasPassed, useRecord } from '@/hooks'
import { noteFailure } from '@/utils/failures'
import { shallowRef } from 'vue'

/** A group and what it buys. One that has just been paid for is named by its order, until the server knows its code. */
export function useGroup(question: { codes: string; orderCode?: string }) {
  const goods = shallowRef<CollageGoods>()

  async function loadGoods({ code }: CollageGroup) {
    try {
      goods.value = (await getCollageGoods({ code })).data
    } catch (error) {
      noteFailure('group goods', error)
    }
  }

  const group = useRecord(async () => {
    const { data } = await getCollageInfo(question)
    const [found] = data ?? []
    if (found) void loadGoods(found)
    return { data: found && { ...found, memberInfo: found.memberInfo ?? [] } }
  })
  reloadAt(() => (group.data?.status === 1 ? group.data.expiredTime : undefined), group.reload)
  /** Nobody can join any more. */
  const isOver = useHasPassed(() => group.data?.expiredTime)
  return { group, goods, isOver }
}
