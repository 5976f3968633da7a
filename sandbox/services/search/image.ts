import { pictureRootPath } from '../../pictures/picture-urls'
import { findProductsByColour } from './colours'
import { paginate, refuse, defineServices } from '../../service'
import { readUpload } from '../../uploads'
import { pointsPriceOf } from '../../world'
import { goodsRow } from '../product/info'

const maxBytes = 10 * 2 ** 20
/** The app shows the picture as wide as the screen, and sends the position and size of the chosen part in rpx. */
const screenWidthRpx = 750

export default defineServices({
  'POST /search/frontapi/searchImg/list': async ({ body }) => {
    // Only pictures that were uploaded here are read. The sandbox loads nothing from other URLs.
    const [folder, name = ''] = String(body.imgUrl ?? '').split('/upload/')
    const upload = folder === pictureRootPath.slice(0, -1) ? readUpload(name) : undefined
    if (!upload?.type.startsWith('image/')) throw refuse('请重新上传图片')
    if (upload.content.length > maxBytes) throw refuse('图片不能超过10MB')

    const found = await findProductsByColour(
      Buffer.from(upload.content),
      ({ width, height }) => {
        const toPixels = (units: unknown, limit: number) =>
          Math.min(Math.max(Math.round((Number(units) || 0) * (width / screenWidthRpx)), 0), limit)
        const [left, top] = [toPixels(body.imgX, width - 1), toPixels(body.imgY, height - 1)]
        return {
          left,
          top,
          width: Math.max(toPixels(body.imgWidth, width - left), 1),
          height: Math.max(toPixels(body.imgHeight, height - top), 1),
        }
      },
      (product) => !Number(body.is_point_mp) || !!pointsPriceOf(product),
    )
    if (!found) throw refuse('暂不支持以图搜索')
    const { rows, total } = paginate(found, body)
    return { productList: rows.map(goodsRow), totalCount: total }
  },
})
