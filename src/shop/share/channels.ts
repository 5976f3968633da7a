import type { Component } from 'vue'
import album from '~icons/mingcute/download-2-line'
import link from '~icons/mingcute/link-line'
import moments from '~icons/mingcute/moment-fill'
import poster from '~icons/mingcute/pic-line'
import qq from '~icons/mingcute/qq-fill'
import wechat from '~icons/mingcute/wechat-fill'
import type { ShareCard } from '@/kit/share'

export interface ShareChannel {
  /** Name of the channel, as in the retailer's settings. Only `download` isn't among them. */
  name: string
  text: string
  icon: Component
  colour: string
  /**
   * App that receives the link or the picture. If missing, this app does everything itself, such as copying the link.
   */
  target?: Pick<ShareCard, 'provider' | 'scene'>
}

const appChannels: ShareChannel[] = [
  {
    name: 'WECHAT',
    text: '微信好友',
    icon: wechat,
    colour: '#07c160',
    target: { provider: 'weixin', scene: 'WXSceneSession' },
  },
  {
    name: 'MOMENTS',
    text: '朋友圈',
    icon: moments,
    colour: '#15b79e',
    target: { provider: 'weixin', scene: 'WXSceneTimeline' },
  },
  { name: 'QQ', text: 'QQ好友', icon: qq, colour: '#2b9df4', target: { provider: 'qq' } },
]

const copyChannel: ShareChannel = { name: 'URL', text: '复制链接', icon: link, colour: '#7b83eb' }
const saveChannel: ShareChannel = { name: 'download', text: '保存图片', icon: album, colour: '#ff7f4e' }

export const linkChannels: ShareChannel[] = [
  ...appChannels,
  copyChannel,
  { name: 'POSTER', text: '海报', icon: poster, colour: '#ff7f4e' },
]

export const pictureChannels: ShareChannel[] = [saveChannel, ...appChannels]

/** Channels for a poster whose link can be copied, too. */
export const pictureAndLinkChannels: ShareChannel[] = [
  { ...appChannels[0], text: '微信' },
  appChannels[1],
  { ...saveChannel, text: '下载' },
  { ...copyChannel, text: '链接' },
]
