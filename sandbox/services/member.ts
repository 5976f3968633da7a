/*
 * Reads and saves the profile of the logged-in member, and shows a few of its fields to others. An
 * update runs through all checks before it writes, so a refused request leaves the member
 * unchanged.
 */
import type { MemberBaseInfo, UserInfo, UserProfile } from '@/api/member'
import { formatTime, parseServerTime } from '@/utils/server-time'
import { maskMobile } from '../identity'
import { needsLogin, defineAlternatives, refuse, defineServices } from '../service'
import { isPublicUpload } from '../uploads'
import { isFollowing, memberById, type Member } from '../world'

/**
 * Only these fields are copied from a request. Others, such as an id or a mobile number, are
 * ignored.
 */
const profileFields = ['birthday', 'constellation', 'headPicUrl', 'nickname', 'sex', 'signature'] as const

const userInfoOf = (member: Member): UserInfo => {
  const { id, mobile, birthday, constellation, headPicUrl, nickname, sex, signature } = member
  return { id, mobile: maskMobile(mobile), birthday, constellation, headPicUrl, nickname, sex, signature }
}

export default defineServices({
  'GET /crm-web/frontapi/member/info/get': needsLogin(({ member }) => userInfoOf(member)),
  'POST /crm-web/frontapi/member/info/update': needsLogin(({ member, body, origin }) => {
    // The date is brought into the saved format first, so that sending the same birthday again
    // passes the next check and isn't taken for a change.
    if (body.birthday) body.birthday = formatTime(body.birthday, 'YYYY-MM-DD')
    if (member.birthday && body.birthday && body.birthday !== member.birthday) throw refuse('生日只可填写一次')
    if (String(body.nickname ?? '').length > 20) throw refuse('昵称格式不正确哦')
    if (String(body.signature ?? '').length > 50) throw refuse('字数超出限制了哦')
    const { headPicUrl: picture } = body
    // The present avatar may be sent back even if it isn't an upload, since the form is saved with
    // it.
    if (picture && picture !== member.headPicUrl && !isPublicUpload(picture, origin))
      throw refuse('图片还未上传成功，请重试')
    // Fields that the request leaves out keep their saved values.
    const givenFields = profileFields.filter((field) => body[field] !== undefined)
    Object.assign(member, Object.fromEntries(givenFields.map((field) => [field, body[field]])) as Partial<UserProfile>)
  }),

  /** Returns the fields of a member that everybody may see. */
  'GET /membra-web/frontapi/member/base/info/get': ({ query, member }): MemberBaseInfo => {
    const person = memberById(query.userId)
    if (!person) throw refuse('用户不存在')
    const { id, headPicUrl, nickname, signature } = person
    // True only if both follow each other, and false for a visitor without login.
    const mutual = !!member && isFollowing(member.id, id) && isFollowing(id, member.id)
    return { headPicUrl, nickName: nickname, signature, mutual }
  },
})

export const alternatives = defineAlternatives({
  'GET /crm-web/frontapi/member/info/get'({ data }) {
    if (data.birthday) data.birthday = String(parseServerTime(data.birthday))
    if (/^会员\d/.test(data.nickname)) delete data.nickname // the member hasn't chosen a name
  },
})
