/*
 * Builds the profiles of demo members from a list of nicknames, taking pictures and signatures in
 * turn from shorter lists.
 */
import { productPictureUrl } from '../../pictures/picture-urls'

/** Nicknames of demo members who write in the community. Six more are in `members.ts`. */
const names =
  '橘子汽水 阿布的厨房 南风慢慢走 小鱼干不咸 大白兔糖纸 会飞的胖猫 陈小姐的衣橱 老王头钓鱼 糯米团子妈 半糖去冰 云朵上的人 木木手作 早起的鸟儿 一颗西柚 柚子茶茶 山有木兮 慢半拍先生 Lily在上海 胡萝卜须 星星点灯 七月流火 小林同学 不熬夜的熊 阿晨爱骑车 三餐四季 豆豆爸爸 北北的阳台 一只行李箱 咖啡续命中 老顾修东西 棉花糖云 拾光手账 小镇阿秋 跑步的阿健'.split(
    ' ',
  )
const signatures = [
  '好好吃饭，好好睡觉',
  '把普通的日子过得热气腾腾',
  '周末不在家',
  '买得少一点，用得久一点',
  '两个娃的妈，一只猫的仆人',
  '正在把阳台变成花园',
  '',
]
const avatarEmojis = ['🦊', '🐰', '🐯', '🐨', '🐧', '🐱', '🐶', '🦄', '🐥', '🐼', '🐸', '🐹']

/**
 * Ids follow the position in `names`, so index 5 gets 10026. Live shows name their hosts by these
 * ids, so new nicknames belong at the end.
 */
export const demoMemberProfiles = names.map((nickname, index) => ({
  id: 10021 + index,
  mobile: `1390000${2100 + index}`,
  nickname,
  headPicUrl: productPictureUrl(avatarEmojis[index % avatarEmojis.length], index % 2 ? 'sport' : 'home', 4),
  signature: signatures[index % signatures.length],
}))
