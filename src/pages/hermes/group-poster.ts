import type { OwnCollageGroup } from '@/api/collage'
import type { ShareOptions } from '@/components/frame/mContainer.vue'

/** What invites friends into a group. */
export const groupShare = (group?: OwnCollageGroup): ShareOptions => ({
  type: 57,
  bizValue: group?.code,
  posterOptions: group && {
    posterTip: '快来和我一起拼团吧！',
    posterImg: group.mpMainPicture,
    posterPrice: `￥${group.hermesPrice}`,
    posterTitle: group.mpName,
    posterShareTip: '长按或扫描查看',
  },
})
