import type { MemberInfo } from '@/api/common'
import type { FavoriteCount } from '@/api/favorite'
import type { MemberLevel } from '@/api/level'
import type { UserInfo, UserProfile } from '@/api/member'
import type { MessageSummary } from '@/api/message'
import type { WalletSummary } from '@/api/wallet'
import { needsLogin, refuse, services } from '../service'
import {
  bankCardsOf,
  favorites,
  levelOf,
  levels,
  messages,
  timeText,
  usableCoupons,
  type Favorite,
  type Member,
} from '../world'

const profileFields = ['birthday', 'constellation', 'headPicUrl', 'nickname', 'sex', 'signature'] as const

const infoOf = (member: Member): UserInfo => {
  const { id, mobile, birthday, constellation, headPicUrl, nickname, sex, signature } = member
  return { id, mobile, birthday, constellation, headPicUrl, nickname, sex, signature }
}

export default services({
  'GET /crm-web/frontapi/member/info/get': needsLogin(({ member }) => infoOf(member)),
  'POST /crm-web/frontapi/member/info/update': needsLogin(({ member, body }) => {
    if (member.birthday && body.birthday && body.birthday !== member.birthday) throw refuse('生日只可填写一次')
    if (String(body.nickname ?? '').length > 20) throw refuse('昵称格式不正确哦')
    if (String(body.signature ?? '').length > 50) throw refuse('字数超出限制了哦')
    const given = profileFields.filter((field) => body[field] !== undefined)
    Object.assign(member, Object.fromEntries(given.map((field) => [field, body[field]])) as Partial<UserProfile>)
  }),

  'GET /agent-web/api/makerApi/getMakerInfoByUserId': needsLogin(({ member }) => ({
    id: member.id,
    makerStatus: member.makerNum ? 3 : 0,
    makerNum: member.makerNum,
    parentMakerNum: member.parentMakerNum,
  })),

  'GET /crm-web/frontapi/myvipcenter/level/list': needsLogin(({ member }): MemberLevel[] =>
    levels.map(({ id, name, icon, from, rank }) => ({
      id,
      current: levelOf(member).id === id,
      levelName: name,
      iconUrl: icon,
      userValue: member.growth,
      growthValue: from,
      nextGrowthValue: levels[rank + 1]?.from,
    })),
  ),

  'POST /membra-web/member/queryMember': needsLogin(({ member }): { listObj: MemberInfo[] } => ({
    listObj: [{ memberLevelName: levelOf(member).name, makerFlagStr: '' }],
  })),

  'GET /crm-web/frontapi/member/favorite/count/get': needsLogin(({ member }): FavoriteCount => {
    const count = (kind: Favorite['kind']) =>
      favorites.filter((favorite) => favorite.memberId === member.id && favorite.kind === kind).length
    return {
      articleCount: count('article'),
      footStepCount: count('footprint'),
      productCount: count('product'),
      storeCount: count('store'),
    }
  }),

  'GET /social-web/frontapi/news/summary/get': needsLogin(({ member }): MessageSummary => {
    const own = messages.filter(({ memberId }) => memberId === member.id)
    const latest = own.at(-1)
    return {
      unReadMsgCount: own.filter(({ isRead }) => !isRead).length,
      msgContent: latest?.content ?? '',
      latestTimeStr: latest ? timeText(latest.sentAt).slice(5, 16) : '',
    }
  }),

  'GET /membra-web/frontapi/mywallet/detail/get': needsLogin(({ member }): WalletSummary => ({
    integration: member.points,
    discountCouponNum: usableCoupons(member.id).length,
    wallet: member.wallet,
    commission: 0,
    bankCardNum: bankCardsOf(member.id).length,
    interestsNum: 0,
    giftCardNum: 0,
    pickingCardNum: 0,
  })),

  'POST /membra-web/userAccount/getCommissionAccount': needsLogin(({ member }) => ({
    isCommission: false,
    balanceAmount: 0,
    cumulateAmount: 0,
    cashedOutAmount: 0,
    freezenAmount: 0,
    headPicUrl: member.headPicUrl,
    nickname: member.nickname,
  })),
})
