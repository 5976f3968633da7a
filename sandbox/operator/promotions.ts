/*
 * Lets the staff play the part of other shoppers and of the shop in promotions: group buying,
 * community group buying, bargains, trials, trial reports and the prize wheel. Most tables keep
 * only entries at the stage where a button makes sense; the wheel lists all its prizes. The
 * buttons change shared objects directly or hand them to functions of the world, and the next call
 * of `rows` shows the result.
 */
import { bargainStatuses, collageStatuses, hermesStatuses, trialReportStatuses } from '@/api/codes/promotion'
import {
  bargainCuts,
  bargains as allBargains,
  bargainStatusOf,
  buyingGroups,
  campaignById,
  lowerBargainPrice,
  applyTrialDraw,
  endGroupon,
  productAndSkuById,
  groupons,
  grouponStatusOf,
  buyingGroupStatusOf,
  isTrialOrder,
  memberName,
  orders,
  orderStatus,
  newInventedPersonId,
  trialReports,
  wheelPrizes,
} from '../world'
import type { Section } from './section'

/**
 * The product must exist, otherwise reading its name throws.
 */
const productNameById = (productId: number) => productAndSkuById(productId)!.product.name

export const buyingGroupsSection: Section = {
  title: '拼团',
  // A group is listed only if at least one of its members has a name; members without one are left
  // out of the cell. `memberIds` is the group's own array, so the button's `push` adds the friend
  // to the group itself.
  rows: () =>
    buyingGroups
      .filter((group) => buyingGroupStatusOf(group) === collageStatuses.forming && group.memberIds.some(memberName))
      .map(({ code, campaignId, memberIds }) => ({
        id: code,
        cells: {
          会员: memberIds.map(memberName).filter(Boolean).join('、'),
          商品: productNameById(campaignById(campaignId)!.productId),
        },
        actions: { 好友参团: () => memberIds.push(newInventedPersonId(memberIds)) },
      })),
}

export const grouponsSection: Section = {
  title: '社区团购',
  // The two buttons differ only in the second argument of `endGroupon`.
  rows: () =>
    groupons
      .filter((groupon) => grouponStatusOf(groupon) === hermesStatuses.running)
      .map((groupon) => ({
        id: groupon.id,
        cells: { 活动: groupon.title },
        actions: { 成团并结束: () => endGroupon(groupon, 1), 结束活动: () => endGroupon(groupon) },
      })),
}

export const bargainsSection: Section = {
  title: '砍价',
  rows: () =>
    allBargains
      .filter((bargain) => bargainStatusOf(bargain) === bargainStatuses.running)
      .map((bargain) => ({
        id: bargain.id,
        cells: {
          会员: memberName(bargain.memberId),
          商品: productNameById(campaignById(bargain.campaignId)!.productId),
        },
        actions: {
          // Collects the people who have already cut this bargain when the button is pressed, not
          // when the row is built, so the list includes the latest cuts.
          好友砍一刀() {
            const friends = bargainCuts.filter(({ bargainId }) => bargainId === bargain.id)
            lowerBargainPrice(bargain, newInventedPersonId(friends.map(({ memberId }) => memberId)))
          },
        },
      })),
}

export const trialsSection: Section = {
  title: '试用',
  // A trial order waits for its draw while it is ready to ship and has no `drawnAt`. It needs at
  // least one line, whose name stands for the product.
  rows: () =>
    orders
      .filter((order) => isTrialOrder(order) && order.status === orderStatus.toShip && !order.drawnAt)
      .map((order) => ({
        id: order.code,
        cells: { 会员: memberName(order.memberId), 商品: order.lines[0].name },
        actions: { 中选: () => applyTrialDraw(order, true), 未中选: () => applyTrialDraw(order, false) },
      })),
}

export const trialReportsSection: Section = {
  title: '待审核试用报告',
  rows: () =>
    trialReports
      .filter(({ status }) => status === trialReportStatuses.underReview)
      .map((report) => ({
        id: report.id,
        cells: { 会员: memberName(report.memberId), 商品: productNameById(report.productId), 内容: report.text },
        actions: {
          通过: () => (report.status = trialReportStatuses.approved),
          不通过: () => (report.status = trialReportStatuses.refused),
        },
      })),
}

export const wheelPrizesSection: Section = {
  title: '养鸡场转盘',
  // Each prize has one button, the opposite of its present state. A prize without `isOff` counts
  // as available.
  rows: () =>
    wheelPrizes.map((prize) => ({
      id: prize.id,
      cells: { 奖品: prize.name, 机会: prize.chance },
      actions: prize.isOff ? { 上架: () => (prize.isOff = false) } : { 下架: () => (prize.isOff = true) },
    })),
}
