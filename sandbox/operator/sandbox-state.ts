/*
 * Controls the sandbox itself: its clock, its data and the mode of the shop, and shows the latest
 * requests. The clock, the data and the mode each have a fixed table of one row, whose buttons
 * change state that the whole sandbox shares. The table of requests only reads, and is the one
 * that uses the `story` passed to `rows`.
 */
import { html } from 'hono/html'
import { latestRequests } from '../control'
import { day, hour, moveClock, resetClock, resetTables, shopModes, timeText } from '../world'
import type { Section } from './section'

export const clockSection: Section = {
  title: '商城时间',
  rows: () => [
    {
      id: 'now',
      cells: { 现在: timeText() },
      actions: {
        快进1小时: () => moveClock(hour),
        快进1天: () => moveClock(day),
        快进7天: () => moveClock(7 * day),
        恢复当前时间: resetClock,
      },
    },
  ],
}

export const latestRequestsSection: Section = {
  title: '最近请求',
  // The slice drops the first 11 characters of the time, the length of a date and a separator. If
  // query and body share a key, the value of the body is shown.
  rows: (story) =>
    latestRequests(story).map(({ time, hasUt, method, path, query, body, response }) => ({
      cells: {
        时间: time.slice(11),
        登录: hasUt ? '是' : '否',
        接口和回答: html`<details>
          <summary>
            <code>${method} ${path}</code>
            <code class="quiet">${JSON.stringify({ ...query, ...body }).slice(0, 2000)}</code>
          </summary>
          <pre>${response ? JSON.stringify(response, null, 2) : '没有以 JSON 回答'}</pre>
        </details>`,
      },
    })),
}

export const resetDataSection: Section = {
  title: '初始数据',
  // The row has a `question`, so the staff must confirm before added members and orders are lost.
  rows: () => [
    {
      id: 'all',
      cells: { 说明: '会员、购物车和订单将回到最初的样子' },
      question: '之后新增的会员、订单等都会被删除，确定恢复吗？',
      actions: {
        恢复初始数据() {
          resetClock()
          resetTables()
        },
      },
    },
  ],
}

export const shopModeSection: Section = {
  title: '商城形态',
  // Changes the first entry of `shopModes` in place. A `domainMode` of 1 means the whole mall;
  // other values are shown as a single store.
  rows: () => {
    const [mode] = shopModes
    const isMall = mode.domainMode === 1
    return [
      {
        id: 'mode',
        cells: { 现在: isMall ? '整个商城' : '单店：首页、分类、搜索和购物车都属于顾客选的门店，远近都可以选' },
        actions: isMall ? { 改为单店: () => (mode.domainMode = 2) } : { 改为整个商城: () => (mode.domainMode = 1) },
      },
    ]
  },
}
