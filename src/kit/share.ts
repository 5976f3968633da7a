import { Capacitor } from '@capacitor/core'
import { setClipboard } from './clipboard'
import { showToast } from './feedback'
import { readDataUrl, saveImageToAlbum } from './media'
import { OutsideApps } from './outside-apps'

export interface ShareCard {
  provider: 'weixin' | 'qq'
  /** Place in WeChat: a chat ("WXSceneSession") or the shopper's timeline ("WXSceneTimeline"). */
  scene?: 'WXSceneSession' | 'WXSceneTimeline'
  /** Type of what is shared: 0 for a web page, 2 for a picture. */
  type: 0 | 2
  title?: string
  summary?: string
  href?: string
  imageUrl?: string
}

/**
 * Shares a link or a picture, and returns whether another app was opened for it. The native plugin opens the chat app.
 * Without the plugin, a link goes through the phone's share sheet or, in a browser, is copied. A picture is saved, so
 * that the shopper can send it.
 */
export async function shareCard(card: ShareCard): Promise<boolean> {
  const { type, title, summary, href = '', imageUrl = '' } = card
  if (Capacitor.isPluginAvailable('OutsideApps')) {
    // Other apps can't read files of our web view, so they get the file's content.
    const picture = imageUrl.startsWith('blob:') ? await readDataUrl(imageUrl) : imageUrl
    await OutsideApps.share({ ...card, imageUrl: picture })
    return true
  }
  if (type === 2) {
    await saveImageToAlbum(imageUrl)
    showToast({ title: '图片已保存，快去发送给好友吧' })
    return false
  }
  if (Capacitor.isNativePlatform()) {
    const { Share } = await import('@capacitor/share')
    await Share.share({ title, text: summary, url: href })
    return true
  }
  await setClipboard(href)
  showToast({ title: '链接已复制，快去粘贴给好友吧' })
  return false
}
