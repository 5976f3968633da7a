import { getCollageProduct, getCollageInfo } from '@/api/collage'
import { collageStatuses } from '@/api/codes/promotion'
import { reloadAt, useHasPassed, useRecord } from '@/hooks'
import { useRouter } from '@/kit/pages'
import { productParams } from '@/shop/goods/product-params'
import { computed } from 'vue'

/**
 * Loads a group purchase and its goods. Right after a payment, the group's own code isn't known yet, so the group is
 * found by the `orderCode` of the paid order.
 */
export function useCollageGroup(query: { codes: string; orderCode?: string }) {
  let code = query.codes
  const goodsRecord = useRecord(
    async () => {
      const { data } = await getCollageProduct({ code })
      return { data: data && { ...data, parentId: data.parentId || data.storeMpId } }
    },
    { loads: 'later' },
  )
  const goods = computed(() => goodsRecord.data)

  const group = useRecord(async () => {
    const { data } = await getCollageInfo(query)
    const found = data.find(({ status }) => status) // skips a group without a status, which is still being created
    if (found) {
      code = found.code
      void goodsRecord.reload()
    }
    return { data: found && { ...found, memberInfo: found.memberInfo ?? [] } }
  })
  const endTime = () => group.data?.expiredTime
  reloadAt(() => (group.data?.status === collageStatuses.forming ? endTime() : undefined), group.reload)
  /** Whether the group's time is over, so that nobody can join any more. */
  const isOver = useHasPassed(endTime)

  const router = useRouter()
  const openProduct = () => {
    const { storeMpId, parentId } = goods.value!
    void router.push({ name: 'ProductDetail', params: productParams(storeMpId, parentId) })
  }
  return { group, bought: goodsRecord, goods, isOver, openProduct }
}
