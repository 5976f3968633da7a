import type { Id } from '@/api/types'
import { showToast } from '@/kit/feedback'
import { hasId, sameId } from '@/utils/same-id'

/**
 * Returns the ids of all chosen items after a tap, which selects or deselects the item `id`. If the group allows no
 * more items, shows a message and returns undefined.
 */
export function chooseInGroup(chosen: Id[], id: Id, groupIds: Id[], selectNum = 0): Id[] | undefined {
  if (hasId(chosen, id)) return chosen.filter((one) => !sameId(one, id))
  if (groupIds.filter((one) => hasId(chosen, one)).length < (selectNum || Infinity)) return [...chosen, id]
  showToast({ title: `最多可以选${selectNum}件哦～`, icon: 'none' })
}
