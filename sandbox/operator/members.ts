/*
 * Turns three lists of the sandbox's world into tables for the operator's page: verification
 * codes, members and account appeals. `rows` reads the shared lists when it is called, so a table
 * shows the state of that moment. Only appeals have a button; it marks the appeal object itself as
 * done, and the next call of `rows` leaves that appeal out.
 */
import { html } from 'hono/html'
import {
  accountAppeals as allAppeals,
  balanceOf,
  memberLevelOf,
  members as allMembers,
  codePurposeNames,
  sentVerificationCodes,
  timeText,
} from '../world'
import type { Section } from './section'

export const verificationCodesSection: Section = {
  title: '验证码',
  empty: '获取验证码后，短信和邮件会出现在这里',
  // A used code keeps its row and is marked as used. A scene without a name gives an empty cell.
  rows: () =>
    sentVerificationCodes.map(({ to, scene, code, sentAt, isUsed }) => ({
      cells: {
        手机号或邮箱: to,
        用途: codePurposeNames[scene] ?? '',
        验证码: isUsed ? html`<span class="quiet">${code} 已使用</span>` : html`<b>${code}</b>`,
        发送时间: timeText(sentAt),
      },
    })),
}

export const membersSection: Section = {
  title: '会员',
  rows: () =>
    allMembers.map((member) => ({
      cells: {
        编号: member.id,
        昵称: member.nickname,
        手机号: member.mobile,
        推荐码: member.makerNum,
        等级: memberLevelOf(member).name,
        积分: balanceOf(member.id, 'points'),
        注册时间: timeText(member.joinedAt),
      },
    })),
}

export const accountAppealsSection: Section = {
  title: '账号申诉',
  // Accounts that the appeal doesn't name are dropped before joining, so no stray separators
  // appear.
  rows: () =>
    allAppeals
      .filter(({ isDone }) => !isDone)
      .map((appeal) => ({
        id: appeal.sentAt,
        cells: {
          联系电话: appeal.phone,
          曾绑定: [appeal.mobile, appeal.email, appeal.weixin, appeal.qq].filter(Boolean).join('、'),
          备注: appeal.remarks,
          提交时间: timeText(appeal.sentAt),
        },
        actions: { 处理完成: () => (appeal.isDone = true) },
      })),
}
