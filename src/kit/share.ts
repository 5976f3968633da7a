import { Capacitor } from '@capacitor/core'
import { setClipboard } from './clipboard'
import { showToast } from './feedback'
import { readDataUrl, saveImageToAlbum } from './media'
import { OutsideApps } from './outside-apps'

export interface ShareCard {
  provider: 'weixin' | 'qq'
  /** A chat or the timeline. */
  scene?: 'WXSceneSession' | 'WXSceneTimeline'
  /** 0 a web page, 2 a picture. */
  type: 0 | 2
  title?: string
  summary?: string
  href?: string
  imageUrl?: string
}

/**
 * Where no chat app can be reached, the link is copied or the picture saved, for the shopper to send. Resolves with
 * whether another app has taken the card.
 */
export async function shareTo(card: ShareCard): Promise<boolean> {
  const { type, title, summary, href = '', imageUrl = '' } = card
  if (Capacitor.isPluginAvailable('OutsideApps')) {
    // Another app can't read what lies in our web view.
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
