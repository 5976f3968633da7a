import { showToast } from './feedback'
import { saveImageToAlbum } from './media'
import { openSheet } from './sheet'
import { downloadFile } from './upload'

/** Saves a picture to the phone's album, and shows whether that worked. */
export async function savePicture(path: string, title = '图片已保存到本地相册'): Promise<void> {
  try {
    await saveImageToAlbum(path)
    showToast({ title })
  } catch {
    showToast({ title: '保存失败，请允许使用相册后再试' })
  }
}

export async function offerToSavePicture(url: string): Promise<void> {
  if (await openSheet({ title: '图片', choices: ['保存图片'] })) await savePicture(await downloadFile(url))
}
