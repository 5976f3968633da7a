import { showToast } from '@/kit/feedback'
import { saveImageToAlbum } from '@/kit/media'

/** Stores a drawn poster on the phone, and says how that went. */
export async function savePoster(poster: string, title = '图片已保存到本地相册'): Promise<void> {
  try {
    await saveImageToAlbum(poster)
    showToast({ title })
  } catch {
    showToast({ title: '保存失败，请允许使用相册后再试' })
  }
}
