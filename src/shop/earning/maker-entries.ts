/*
 * Builds two menus for makers, in which each entry pairs a label and an icon with the page to
 * open. Entries that occur in both menus are defined once and spread or placed into both arrays as
 * the same objects, so a change to one shows in both places. The order in each array is the order
 * of the entries.
 */
import type { Component } from 'vue'
import { invitedTypes } from '@/api/codes/earning'
import buyerIcon from '~icons/mingcute/shopping-bag-1-line'
import customerIcon from '~icons/mingcute/group-2-line'
import incomeIcon from '~icons/mingcute/wallet-4-line'
import inviteMakerIcon from '~icons/mingcute/user-star-line'
import inviteMemberIcon from '~icons/mingcute/user-add-line'
import inviteMerchantIcon from '~icons/mingcute/shop-line'
import makerIcon from '~icons/mingcute/medal-line'
import merchantIcon from '~icons/mingcute/building-2-line'
import recommenderIcon from '~icons/mingcute/hand-heart-line'
import visitIcon from '~icons/mingcute/eye-2-line'
import windowIcon from '~icons/mingcute/shopping-bag-3-line'
import type { PageName, Query } from '@/kit/pages'

export interface MakerEntry {
  label: string
  icon: Component
  name: PageName
  params?: Query
}

/**
 * The entries made here open the same page and differ there only in `tab`, for which the callers
 * pass a value of `invitedTypes`.
 */
const makeCustomersEntry = (label: string, icon: Component, tab: number): MakerEntry => ({
  label,
  icon,
  name: 'MyMakerCustom',
  params: { tab },
})
const income: MakerEntry = { label: '收入明细', icon: incomeIcon, name: 'MyIncome' }
const buyers: MakerEntry = { label: '购买客户', icon: buyerIcon, name: 'MyMakerBuy' }
const visits: MakerEntry = { label: '浏览记录', icon: visitIcon, name: 'MyMakerLook' }
/**
 * The tabs are numbers for `MyMakerPoster`, separate from the `invitedTypes` that the customer
 * entries use.
 */
const invitations: MakerEntry[] = [
  { label: '邀请会员', icon: inviteMemberIcon, name: 'MyMakerPoster', params: { tab: 1 } },
  { label: '邀请创客', icon: inviteMakerIcon, name: 'MyMakerPoster', params: { tab: 2 } },
  { label: '邀请商家', icon: inviteMerchantIcon, name: 'MyMakerPoster', params: { tab: 3 } },
]

export const makerCentreEntries: MakerEntry[] = [
  makeCustomersEntry('邀请会员数', customerIcon, invitedTypes.members),
  makeCustomersEntry('邀请创客数', makerIcon, invitedTypes.makers),
  makeCustomersEntry('邀请商家数', merchantIcon, invitedTypes.merchants),
  income,
  ...invitations,
  buyers,
  visits,
  { label: '我的推荐人', icon: recommenderIcon, name: 'MyMakerRecommend' },
]

/**
 * Has one entry for invited people, opening with the members, where `makerCentreEntries` has one
 * for each of three types.
 */
export const mineTabEntries: MakerEntry[] = [
  { label: '我的橱柜', icon: windowIcon, name: 'MyMakerHome' },
  income,
  makeCustomersEntry('我的邀请', customerIcon, invitedTypes.members),
  buyers,
  visits,
  ...invitations,
]
