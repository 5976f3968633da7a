import { productPictureUrl } from '../../pictures/picture-urls'
import { seededPick } from '../tools/seeded-random'

/**
 * Name and picture of a shopper, as others see them. Most of these shoppers are invented and have no member account.
 */
export interface Buyer {
  name: string
  picture: string
}

const names =
  '晴天小猪 爱吃橘子 阿布 南风知我意 小鱼干 大白兔 会飞的猫 陈小姐 老王头 糯米团子 半糖去冰 云朵上的人 木木 早起的鸟儿 一颗西柚 柚子茶 山有木兮 慢半拍 Lily妈妈 胡萝卜须 星星点灯 七月流火 小林同学 不熬夜的熊'.split(
    ' ',
  )
const avatarEmojis = ['🐼', '🦊', '🐰', '🐯', '🐨', '🐧', '🐱', '🐶', '🦄', '🐥']

export const demoBuyerFor = (key: string | number): Buyer => ({
  name: seededPick(names, 'buyer', key),
  picture: productPictureUrl(seededPick(avatarEmojis, 'face', key), 'sport', 4),
})

/** Hides the middle of a name from strangers: 大白兔 becomes 大*兔. A name of two characters keeps only its first. */
export function maskName(name: string) {
  const characters = [...name]
  if (characters.length < 2) return name
  if (characters.length === 2) return `${characters[0]}*`
  return characters[0] + '*'.repeat(Math.min(characters.length - 2, 2)) + characters.at(-1)
}
