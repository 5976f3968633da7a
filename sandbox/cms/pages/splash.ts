/*
 * Describes the splash page as one full-page picture: `blocks` makes a single image block, whose
 * source is a poster URL built from the texts, emojis and size given here.
 */
import { CmsPageType } from '@/api/codes/page'
import { posterPictureUrl } from '../../pictures/picture-urls'
import { makeBlock } from '../blocks'
import type { CmsPageTemplate } from '../page'

const page: CmsPageTemplate = {
  id: 121,
  type: CmsPageType.splash,
  blocks: () => [
    makeBlock('single-image', {
      data: {
        imgSrc: posterPictureUrl({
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
