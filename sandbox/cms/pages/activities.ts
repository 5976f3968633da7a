/*
 * Defines the four activity pages: group purchases, bargains, seckill and trials. Each consists of
 * one large block that holds the whole look of the page, with a navigation or footer block beside
 * it on three of them. The helpers and shared looks are spread into these blocks first, so a
 * setting written after them wins. The blocks carry texts, colours and pictures but no rows of
 * goods.
 */
import { CmsPageType } from '@/api/codes/page'
import {
  pageBackgroundUrl,
  iconPictureUrl,
  posterPictureUrl,
  type Poster,
  type PosterLook,
  type Scene,
} from '../../pictures/picture-urls'
import { bottomBarItem, makeBlock, mainButtonBackground, red } from '../blocks'
import type { CmsPageTemplate } from '../page'

const pageBackground = (look: PosterLook, scene: Scene, backgroundColor: string) => ({
  imgSrc: pageBackgroundUrl(look, scene),
  backgroundStyle: 1,
  backgroundColor,
})
/**
 * The poster is spread last, so its own size replaces the default: the trial page's header is 290
 * high instead of 218.
 */
const headerPictureUrl = (poster: Poster) => posterPictureUrl({ width: 702, height: 218, ...poster })

/**
 * Spread into the main block of all four pages, so a change here shows on each of them.
 */
const goodsLook = {
  goodsTextStyle: 2,
  goodsTextSize: 28,
  goodsModuleBorderRadioStyle: 2,
  goodsModuleBorderRadio: 20,
  goodsPictureBorderRadioStyle: 2,
  goodsPictureBorderRadio: 16,
}

/** Look of the slides that show the member's own unfinished group purchases and bargains, one per slide. */
const slideLook = {
  textStyle: 2,
  textSize: 28,
  buttonColor: mainButtonBackground,
  cutDownTextColor: '#ffffff',
  cutDownBgColor: red,
  moduleBorderRadioStyle: 2,
  moduleBorderRadius: 20,
  pictureBorderRadioStyle: 2,
  pictureBorderRadius: 16,
  radioBorderRadioStyle: 2,
  radioBorderRadio: 32,
}
/**
 * Both keys get the same picture, in red unless another colour is passed.
 */
const iconPaths = (name: string, colour = red) => ({
  iconPath: iconPictureUrl(name, colour),
  defaultIconPath: iconPictureUrl(name, colour),
})

const groupBuying: CmsPageTemplate = {
  id: 150,
  type: CmsPageType.groupBuy,
  // Ids follow position: the navigation is 1500100 and the main block 1500200. A block inserted
  // before them would shift both.
  blocks: () => [
    makeBlock('hermes-nav'),
    makeBlock('hermes-collage', {
      ...pageBackground('orange', 'rays', '#fff3e3'),
      ...goodsLook,
      ...slideLook,
      showCollageImg: true,
      collageImgSrc: headerPictureUrl({
        title: '天天拼团',
        text: '叫上好友 便宜到手',
        emojis: ['🤝', '🍇', '🧴'],
        look: 'orange',
        scene: 'clear',
      }),
      showInCollage: true,
      title: '还差一点就成团',
      titleIcon: iconPaths('group-fill'),
      showCollageRadio: true,
      collageRadioColor: mainButtonBackground,
      showMyCollage: true,
      rightIcon: iconPaths('group-line'),
    }),
  ],
}

const bargains: CmsPageTemplate = {
  id: 151,
  type: CmsPageType.bargain,
  // Built like the group purchase page, but the keys of the picture, the button colour and the
  // slides contain `Bargain` or `bargain` where the other has `Collage` or `collage`. Settings
  // copied from one page to the other must be renamed, as `templateVariable` accepts any key and
  // the type check won't notice.
  blocks: () => [
    makeBlock('hermes-nav'),
    makeBlock('hermes-bargain', {
      ...pageBackground('rose', 'rays', '#ffeef3'),
      ...goodsLook,
      ...slideLook,
      showBargainImg: true,
      bargainImgSrc: headerPictureUrl({
        title: '天天砍价',
        text: '砍到底价 免费送到家',
        emojis: ['🎁', '🪓', '🎉'],
        look: 'rose',
        scene: 'clear',
      }),
      showInBargain: true,
      title: '再砍几刀就到底价',
      titleIcon: iconPaths('gift-fill'),
      showBargainRadio: true,
      bargainRadioColor: mainButtonBackground,
      showMyBargain: true,
      rightIcon: iconPaths('gift-line'),
    }),
  ],
}

const seckill: CmsPageTemplate = {
  id: 152,
  type: CmsPageType.seckill,
  // Has no `slideLook`, since this block has no slides of the member's own activities, and no
  // navigation block, so the main block itself has the first id, 1520100.
  blocks: () => [
    makeBlock('hermes-seckill', {
      ...pageBackground('red', 'rays', '#fff1ef'),
      ...goodsLook,
      showSeckillImg: true,
      seckillImgSrc: headerPictureUrl({
        title: '限时秒杀',
        text: '每天七场 先到先得',
        emojis: ['⏰', '⚡', '🧧'],
        look: 'red',
        scene: 'clear',
      }),
      seckillRadioColor: mainButtonBackground,
    }),
  ],
}

const trials: CmsPageTemplate = {
  id: 153,
  type: CmsPageType.trial,
  // `backgroundStyle` 2 has to stay below the spread of `pageBackground`, which sets 1. The footer
  // block takes its icons under other names than `bottomBarItem` returns, so `iconPath` becomes
  // `defaultIconPath` and `selectedIconPath` becomes `defaultSelectedIconPath`; page number and
  // text pass through unchanged.
  blocks: () => [
    makeBlock('hermes-trial', {
      ...pageBackground('blue', 'hills', '#eaf3ff'),
      backgroundStyle: 2,
      ...goodsLook,
      showTrialImg: true,
      trialImgSrc: headerPictureUrl({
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
      zeroTrialRadioColor: mainButtonBackground,
      payTrialRadioColor: '#ff9500',
    }),
    makeBlock('hermes-trial-footer', {
      list: [
        bottomBarItem(1, '精选', 'home-4'),
        bottomBarItem(2, '试用报告', 'file-check'),
        bottomBarItem(3, '我的试用', 'user-3'),
      ].map(({ iconPath, selectedIconPath, ...item }) => ({
        ...item,
        defaultIconPath: iconPath,
        defaultSelectedIconPath: selectedIconPath,
      })),
    }),
  ],
}

/**
 * These pages join the common list in `cmsPages`, so their ids must differ from those of all other
 * pages there.
 */
export default [groupBuying, bargains, seckill, trials]
