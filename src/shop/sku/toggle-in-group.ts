import type { Id } from '@/api/types'
import { showToast } from '@/kit/feedback'
import { hasId, sameId } from '@/utils/same-id'

/**
 * Returns the ids of all chosen items after a tap, which selects or deselects the item `id`. If the group allows no
 * more items, this function shows a message and returns `undefined`.
 */
export function toggleInGroup(chosenIds: Id[], id: Id, groupIds: Id[], selectNum = 0): Id[] | undefined {
  if (hasId(chosenIds, id)) return chosenIds.filter((one) => !sameId(one, id))
  if (groupIds.filter((one) => hasId(chosenIds, one)).length < (selectNum || Infinity)) return [...chosenIds, id]
  showToast({ title: `最多可以选${selectNum}件哦～`, icon: 'none' })
}
