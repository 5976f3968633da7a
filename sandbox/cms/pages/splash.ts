import { CmsPageType } from '@/api/codes/page'
import { posterPicture } from '../../pictures/addresses'
import { block } from '../blocks'
import type { Page } from '../page'

const page: Page = {
  id: 121,
  type: CmsPageType.splash,
  blocks: () => [
    block('single-image', {
      data: {
        imgSrc: posterPicture({
          title: 'Lumeno',
          text: '好好生活，从这里开始',
          emojis: ['🛍️', '🍓', '👟', '🧸', '💐'],
          look: 'red',
          scene: 'rays',
          width: 750,
          height: 1624,
        }),
      },
    }),
  ],
}
export default page
