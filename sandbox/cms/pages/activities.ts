import { CmsPageType } from '@/api/codes/page'
import {
  groundPicture,
  iconPicture,
  posterPicture,
  type Poster,
  type PosterLook,
  type Scene,
} from '../../pictures/addresses'
import { barItem, block, mainButton, red } from '../blocks'
import type { Page } from '../page'

const ground = (look: PosterLook, scene: Scene, backgroundColor: string) => ({
  imgSrc: groundPicture(look, scene),
  backgroundStyle: 1,
  backgroundColor,
})
const header = (poster: Poster) => posterPicture({ width: 702, height: 218, ...poster })

const goodsLook = {
  goodsTextStyle: 2,
  goodsTextSize: 28,
  goodsModuleBorderRadioStyle: 2,
  goodsModuleBorderRadio: 20,
  goodsPictureBorderRadioStyle: 2,
  goodsPictureBorderRadio: 16,
}

/** Look of the slides that show a member's own running groups and bargains, one per slide. */
const slides = {
  textStyle: 2,
  textSize: 28,
  buttonColor: mainButton,
  cutDownTextColor: '#ffffff',
  cutDownBgColor: red,
  moduleBorderRadioStyle: 2,
  moduleBorderRadius: 20,
  pictureBorderRadioStyle: 2,
  pictureBorderRadius: 16,
  radioBorderRadioStyle: 2,
  radioBorderRadio: 32,
}
const icon = (name: string, colour = red) => ({
  iconPath: iconPicture(name, colour),
  defaultIconPath: iconPicture(name, colour),
})

const groupBuying: Page = {
  id: 150,
  type: CmsPageType.groupBuy,
  blocks: () => [
    block('hermes-nav'),
    block('hermes-collage', {
      ...ground('orange', 'rays', '#fff3e3'),
      ...goodsLook,
      ...slides,
      showCollageImg: true,
      collageImgSrc: header({
        title: '天天拼团',
        text: '叫上好友 便宜到手',
        emojis: ['🤝', '🍇', '🧴'],
        look: 'orange',
        scene: 'clear',
      }),
      showInCollage: true,
      title: '还差一点就成团',
      titleIcon: icon('group-fill'),
      showCollageRadio: true,
      collageRadioColor: mainButton,
      showMyCollage: true,
      rightIcon: icon('group-line'),
    }),
  ],
}

const bargains: Page = {
  id: 151,
  type: CmsPageType.bargain,
  blocks: () => [
    block('hermes-nav'),
    block('hermes-bargain', {
      ...ground('rose', 'rays', '#ffeef3'),
      ...goodsLook,
      ...slides,
      showBargainImg: true,
      bargainImgSrc: header({
        title: '天天砍价',
        text: '砍到底价 免费送到家',
        emojis: ['🎁', '🪓', '🎉'],
        look: 'rose',
        scene: 'clear',
      }),
      showInBargain: true,
      title: '再砍几刀就到底价',
      titleIcon: icon('gift-fill'),
      showBargainRadio: true,
      bargainRadioColor: mainButton,
      showMyBargain: true,
      rightIcon: icon('gift-line'),
    }),
  ],
}

const seckill: Page = {
  id: 152,
  type: CmsPageType.seckill,
  blocks: () => [
    block('hermes-seckill', {
      ...ground('red', 'rays', '#fff1ef'),
      ...goodsLook,
      showSeckillImg: true,
      seckillImgSrc: header({
        title: '限时秒杀',
        text: '每天七场 先到先得',
        emojis: ['⏰', '⚡', '🧧'],
        look: 'red',
        scene: 'clear',
      }),
      seckillRadioColor: mainButton,
    }),
  ],
}

const trials: Page = {
  id: 153,
  type: CmsPageType.trial,
  blocks: () => [
    block('hermes-trial', {
      ...ground('blue', 'hills', '#eaf3ff'),
      backgroundStyle: 2,
      ...goodsLook,
      showTrialImg: true,
      trialImgSrc: header({
        title: '天天试用',
        text: '0元带回家 写报告再得积分',
        emojis: ['🧴', '🧸', '🎧'],
        look: 'blue',
        scene: 'clear',
        height: 290,
      }),
      scribingPrice: true,
      applyNum: true,
      showTrialRadio: true,
      zeroTrialRadioColor: mainButton,
      payTrialRadioColor: '#ff9500',
    }),
    block('hermes-trial-footer', {
      list: [barItem(1, '精选', 'home-4'), barItem(2, '试用报告', 'file-check'), barItem(3, '我的试用', 'user-3')].map(
        ({ iconPath, selectedIconPath, ...item }) => ({
          ...item,
          defaultIconPath: iconPath,
          defaultSelectedIconPath: selectedIconPath,
        }),
      ),
    }),
  ],
}

export default [groupBuying, bargains, seckill, trials]
