/*
 * Serves a page on which one person plays the shop's staff, and carries out what its buttons ask
 * for. The page is built anew from the tables of `world` at each request, and most sections list
 * only rows that still wait for something. Each button is a small form that posts to a route at
 * the end; the route finds the row named in the address, changes it and redirects back to the
 * page, where the result shows. A row that can't be found is passed over without an error. Since a
 * page may have been open for a while, several routes check again whether the action is still
 * possible.
 */
import { Hono } from 'hono'
import { html } from 'hono/html'
import { latestRequests } from './control'
import { barcodeOf } from './services/product/info'
import {
  answerAsShop,
  answersOf,
  appeals,
  arrivalNotices,
  bargainCuts,
  bargains,
  bargainStatus,
  buyingGroups,
  campaignOf,
  consultAnswers,
  consults,
  cutBargain,
  day,
  demo,
  drawTrial,
  dropRows,
  goodsOf,
  groupStatus,
  hour,
  invoiceOf,
  isReported,
  invoiceTitles,
  issueInvoice,
  isTrial,
  judgeReview,
  levelOf,
  members,
  moveClock,
  now,
  nearbyStores,
  orderOf,
  orderReviews,
  orders,
  orderStatus,
  orderStatusText,
  orderSteps,
  paymentAmount,
  priceOf,
  resetClock,
  resetTables,
  samples,
  restock,
  returnCases,
  returnStepsOf,
  returnTypeText,
  saveSoon,
  sceneNames,
  sentCodes,
  strangerFor,
  storeProducts,
  timeText,
  trialReports,
  upToDate,
  type Consult,
  type ConsultAnswer,
} from './world'

/**
 * Made with `html` and not as a plain string, since the page would escape a string and show the
 * rules as text.
 */
const styles = html`<style>
  body {
    margin: 0 auto;
    max-width: 960px;
    padding: 0 16px 48px;
    background: #f5f5f5;
    color: #262626;
    font:
      14px/1.6 system-ui,
      'PingFang SC',
      'Noto Sans CJK SC',
      sans-serif;
  }
  h1 {
    font-size: 22px;
    margin: 24px 0 4px;
  }
  h2 {
    font-size: 16px;
    margin: 0 0 8px;
  }
  section {
    margin-top: 16px;
    padding: 16px;
    border-radius: 12px;
    background: #fff;
    overflow-x: auto;
  }
  table {
    width: 100%;
    border-collapse: collapse;
  }
  th,
  td {
    padding: 6px 12px 6px 0;
    border-bottom: 1px solid #eee;
    text-align: left;
    vertical-align: top;
  }
  th {
    color: #999;
    font-weight: normal;
    white-space: nowrap;
  }
  tr:last-child td {
    border-bottom: 0;
  }
  form {
    display: inline;
  }
  button {
    margin: 0 8px 4px 0;
    padding: 4px 14px;
    border: 1px solid #ddd;
    border-radius: 16px;
    background: #fff;
    color: inherit;
    font: inherit;
    cursor: pointer;
  }
  button:hover {
    border-color: #f00;
    color: #f00;
  }
  code {
    font-size: 12px;
    word-break: break-all;
  }
  .quiet {
    color: #999;
  }
</style>`

/**
 * Content of a table cell. Strings are escaped when they are put into the page, and only results
 * of `html` are inserted as markup. Text that shoppers wrote must therefore be passed as a string.
 */
type Cell = string | number | ReturnType<typeof html>

/**
 * Builds a section with a table, or with the text `empty` if there are no rows. Cells are matched
 * to heads by position alone, so both must be changed together. An empty head stands above the
 * column of buttons.
 */
const list = (title: string, heads: string[], rows: Cell[][], empty = '暂无') =>
  html`<section>
    <h2>${title}</h2>
    ${
      rows.length
        ? html`<table>
            <tr>
              ${heads.map((head) => html`<th>${head}</th>`)}
            </tr>
            ${rows.map(
              (cells) =>
                html`<tr>
                  ${cells.map((cell) => html`<td>${cell}</td>`)}
                </tr>`,
            )}
          </table>`
        : html`<span class="quiet">${empty}</span>`
    }
  </section>`

/**
 * A form, so that a click sends a POST without any script. `action` is the address after
 * `/sandbox/` and must fit one of the routes below. Callers encode parts that aren't plain ids or
 * words, such as the Chinese titles of steps.
 */
const button = (action: string, title: string) =>
  html`<form method="post" action="/sandbox/${action}"><button>${title}</button></form>`

/**
 * The address holds the number of milliseconds to move the clock by. The route takes 0 as the wish
 * to return to the present time.
 */
const clock = () =>
  html`<section>
    <h2>商城时间　${timeText()}</h2>
    ${button(`clock/${hour}`, '快进1小时')}${button(`clock/${day}`, '快进1天')}${button(`clock/${7 * day}`, '快进7天')}
    ${button('clock/0', '恢复当前时间')}
  </section>`

/**
 * Used codes stay in the list, but greyed, so that the one still to be entered stands out in bold.
 */
const codes = () =>
  list(
    '验证码',
    ['手机号或邮箱', '用途', '验证码', '发送时间'],
    sentCodes.map(({ to, scene, code, sentAt, isUsed }) => [
      to,
      sceneNames[scene] ?? '',
      isUsed ? html`<span class="quiet">${code} 已使用</span>` : html`<b>${code}</b>`,
      timeText(sentAt),
    ]),
    '获取验证码后，短信和邮件会出现在这里',
  )

/**
 * Shows whichever of the former contacts were given. The button names an appeal by its phone
 * number, so it settles all appeals with that number at once. Settled appeals stay in the list.
 */
const appealList = () =>
  list(
    '账号申诉',
    ['联系电话', '曾绑定', '备注', '提交时间', ''],
    appeals.map((appeal) => [
      appeal.phone,
      [appeal.mobile, appeal.email, appeal.weixin, appeal.qq].filter(Boolean).join('、'),
      appeal.remarks,
      timeText(appeal.sentAt),
      appeal.isDone ? '已处理' : button(`appeals/${appeal.phone}`, '处理完成'),
    ]),
  )

const memberList = () =>
  list(
    '会员',
    ['编号', '昵称', '手机号', '推荐码', '等级', '积分', '注册时间'],
    members.map((member) => [
      member.id,
      member.nickname,
      member.mobile,
      member.makerNum,
      levelOf(member).name,
      member.points,
      timeText(member.joinedAt),
    ]),
  )

/**
 * Shows the 50 newest orders. Each passes through `upToDate` first, and status, amount and buttons
 * are taken from its result. The buttons are the steps that start from the order's status, so an
 * order without such a step gets none. A step is named by its title in the address, and the route
 * looks it up by the same title.
 */
const orderList = () =>
  list(
    '订单',
    ['订单号', '会员', '商品', '金额', '状态', ''],
    orders
      .map(upToDate)
      .toSorted((a, b) => b.createdAt - a.createdAt)
      .slice(0, 50)
      .map((order) => [
        order.code,
        members.find(({ id }) => id === order.memberId)?.nickname ?? '',
        order.lines.map(({ name, num }) => `${name} ×${num}`).join('、'),
        `¥${paymentAmount(order).toFixed(2)}`,
        orderStatusText[order.status],
        html`${orderSteps
          .filter(({ from }) => from === order.status)
          .map(({ title }) => button(`orders/${order.code}/${encodeURIComponent(title)}`, title))}`,
      ]),
  )

/**
 * Lists the latest cases first, and only those in which the staff can do something. `flatMap`
 * allows for that: a case gives either one row or none.
 */
const returnList = () =>
  list(
    '售后',
    ['服务单号', '会员', '商品', '申请', '原因', ''],
    returnCases.toReversed().flatMap((one) => {
      const steps = returnStepsOf(one)
      if (!steps.length) return []
      // A case holds only the ids of the returned lines, so their names come from the order. This
      // relies on the order and its lines still being there. The amounts asked are in cents: 1250
      // and 500 are shown as ¥17.50.
      const { lines } = orderOf(one.orderCode)!
      return [
        [
          one.code,
          members.find(({ id }) => id === one.memberId)?.nickname ?? '',
          one.lines.map(({ lineId, num }) => `${lines.find(({ id }) => id === lineId)!.name} ×${num}`).join('、'),
          `${returnTypeText[one.type]} ¥${(one.lines.reduce((sum, { asked }) => sum + asked, 0) / 100).toFixed(2)}`,
          one.remark,
          html`${steps.map(({ title }) => button(`returns/${one.id}/${encodeURIComponent(title)}`, title))}`,
        ],
      ]
    }),
    '没有待处理的售后',
  )

/** What shoppers have asked, and what only the staff has seen yet. */
const talks = () =>
  list(
    '提问与咨询',
    ['商品', '内容', ''],
    [
      ...consults
        .filter((consult) => consult.isHeld || (!consult.kind && !answersOf(consult).length))
        .map((consult) => ({ ...consult, kind: 'consults', productId: consult.productId })),
      ...consultAnswers
        .filter(({ isHeld }) => isHeld)
        .map((answer) => ({
          ...answer,
          kind: 'answers',
          productId: consults.find(({ id }) => id === answer.consultId)!.productId,
        })),
    ].map(({ id, kind, productId, content, isHeld }) => [
      goodsOf(productId)!.product.name,
      content,
      isHeld
        ? html`${button(`${kind}/${id}/release`, '发布')}${button(`${kind}/${id}/delete`, '删除')}`
        : button(`${kind}/${id}/reply`, '回复'),
    ]),
  )

/** Reviews and follow-ups that only the staff has seen yet. */
const heldReviews = () =>
  list(
    '待审核评价',
    ['商品', '内容', ''],
    orderReviews
      .filter(({ isHeld, followUp }) => isHeld || followUp?.isHeld)
      .map(({ id, productId, isHeld, content, followUp }) => [
        goodsOf(productId)!.product.name,
        isHeld ? content : followUp!.content,
        html`${button(`reviews/${id}/release`, '发布')}${button(`reviews/${id}/delete`, '删除')}`,
      ]),
  )

/**
 * Lists the invoices that were asked for and not issued yet. Before the order is done, a note
 * takes the place of the button; the route checks the same condition again.
 */
const invoiceList = () =>
  list(
    '待开发票',
    ['订单号', '抬头', '金额', ''],
    orders.flatMap((order) => {
      const invoice = invoiceOf(order)
      return invoice && !invoice.issuedAt
        ? [
            [
              order.code,
              invoice.request.invoiceTitleContent ?? '',
              `¥${paymentAmount(order).toFixed(2)}`,
              order.status === orderStatus.done ? button(`invoices/${order.code}`, '开票') : '订单完成后开票',
            ],
          ]
        : []
    }),
  )

/**
 * A sample appears once it has been sent, and until it has a report. The table shows the code of
 * the kit, but the button uses `fileCode`, by which the route finds the sample.
 */
const sampleList = () =>
  list(
    '待检测样本',
    ['订单号', '采集人', '试剂盒码', ''],
    samples
      .filter((sample) => sample.sentAt && !isReported(sample))
      .map(({ orderCode, name, code, fileCode }) => [orderCode, name, code, button(`samples/${fileCode}`, '出具报告')]),
  )

/**
 * A title without an `auditStatus` is waiting. Either button sets one, so the title then leaves
 * the list.
 */
const titleList = () =>
  list(
    '待审核发票抬头',
    ['单位', '纳税人识别号', ''],
    invoiceTitles
      .filter(({ auditStatus }) => !auditStatus)
      .map(({ id, invoiceTitleContent, invoiceIdentificationCode }) => [
        invoiceTitleContent,
        invoiceIdentificationCode,
        html`${button(`titles/${id}/approve`, '通过')}${button(`titles/${id}/refuse`, '不通过')}`,
      ]),
  )

/** For who wants to try scan shopping at a desk. */
const shelves = () =>
  list(
    '门店货架',
    ['门店', '商品', '条形码'],
    nearbyStores.flatMap(({ id, name }) =>
      storeProducts(id)
        .filter((product) => priceOf(product, product.skus[0]).stock)
        .slice(0, 3)
        .map((product) => [name, product.name, html`<code>${barcodeOf(product.skus[0])}</code>`]),
    ),
  )

/**
 * Each notice has its own row, but the button names only the product. If three members wait for
 * one product, their three buttons do the same.
 */
const soldOut = () =>
  list(
    '到货通知',
    ['商品', '会员', ''],
    arrivalNotices.map(({ mpId, memberId }) => [
      goodsOf(mpId)!.product.name,
      members.find(({ id }) => id === memberId)?.nickname ?? '',
      button(`restock/${mpId}`, '补货并通知'),
    ]),
  )

/**
 * Cuts the first 11 characters of the time, as many as a date and a space take. Query and body are
 * shown as one object, in which a body field replaces a query field of the same name. Long ones
 * end after 300 characters.
 */
const requests = () =>
  list(
    '最近请求',
    ['时间', '登录', '接口', '参数'],
    latestRequests(50).map(({ time, hasUt, method, path, query, body }) => [
      time.slice(11),
      hasUt ? '是' : '',
      html`<code>${method} ${path}</code>`,
      html`<code>${JSON.stringify({ ...query, ...body }).slice(0, 300)}</code>`,
    ]),
  )

/** What waits for friends, luck or the staff. */
const promotionsList = () =>
  list(
    '营销活动',
    ['活动', '会员', '商品', ''],
    [
      ...buyingGroups
        .filter((group) => groupStatus(group) === 1 && group.memberIds.some(memberName))
        .map(({ code, campaignId, memberIds }) => ({
          kind: '拼团',
          name: memberIds.map(memberName).filter(Boolean).join('、'),
          productId: campaignOf(campaignId)!.productId,
          steps: [[`groups/${code}`, '好友参团']],
        })),
      ...bargains
        .filter((bargain) => bargainStatus(bargain) === 1)
        .map(({ id, campaignId, memberId }) => ({
          kind: '砍价',
          name: memberName(memberId),
          productId: campaignOf(campaignId)!.productId,
          steps: [[`bargains/${id}`, '好友砍一刀']],
        })),
      ...orders
        .filter((order) => isTrial(order) && order.status === orderStatus.toShip && !order.drawnAt)
        .map(({ code, memberId, lines }) => ({
          kind: '试用',
          name: memberName(memberId),
          productId: lines[0].productId,
          steps: [
            [`trials/${code}/won`, '中选'],
            [`trials/${code}/lost`, '未中选'],
          ],
        })),
      ...trialReports
        .filter(({ status }) => !status)
        .map(({ id, memberId, productId }) => ({
          kind: '试用报告',
          name: memberName(memberId),
          productId,
          steps: [
            [`reports/${id}/approve`, '通过'],
            [`reports/${id}/refuse`, '不通过'],
          ],
        })),
    ].map(({ kind, name, productId, steps }) => [
      kind,
      name ?? '',
      goodsOf(productId)!.product.name,
      html`${steps.map(([action, title]) => button(action, title))}`,
    ]),
  )
/**
 * Gives `undefined` for an id without a member record. The list of promotions relies on this: it
 * shows only buying groups with at least one known member, and leaves the others out of the names.
 */
const memberName = (id?: number) => members.find((member) => member.id === id)?.nickname

/** What the retailer's staff would do. A new service adds its section to the page and its actions below. */
export const operator = new Hono()
  .get('/', (c) =>
    c.html(
      html`<!doctype html>
        <html lang="zh-CN">
          <head>
            <meta charset="UTF-8" />
            <meta name="viewport" content="width=device-width, initial-scale=1" />
            <title>Lumeno 运营台</title>
            ${styles}
          </head>
          <body>
            <h1>Lumeno 运营台</h1>
            <span class="quiet">体验账号 ${demo.mobile}　密码 ${demo.password}</span>
            ${codes()}${orderList()}${promotionsList()}${returnList()}${clock()}${memberList()}${invoiceList()}${titleList()}${sampleList()}${talks()}${heldReviews()}${soldOut()}${shelves()}${appealList()}${requests()}
            <section>
              ${button('reset', '恢复初始数据')}<span class="quiet">会员、购物车和订单将回到最初的样子</span>
            </section>
          </body>
        </html>`,
    ),
  )
  .post('/orders/:code/:step', (c) => {
    const { code, step } = c.req.param()
    const order = orderOf(code)
    // The step must start from the order's present status. If an old page still shows a button for
    // a step that was already taken, pressing it changes nothing.
    const taken = orderSteps.find(({ title, from }) => title === step && from === order?.status)
    if (order) taken?.change(order)
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/returns/:id/:step', (c) => {
    const one = returnCases.find(({ id }) => id === Number(c.req.param('id')))
    // The possible steps are worked out anew, so a step that the case has left behind isn't found
    // and is skipped.
    const step = one && returnStepsOf(one).find(({ title }) => title === c.req.param('step'))
    if (one) step?.change(one)
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/appeals/:phone', (c) => {
    for (const appeal of appeals) if (appeal.phone === c.req.param('phone')) appeal.isDone = true
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/:kind{consults|answers}/:id/:step', (c) => {
    const { kind, id, step } = c.req.param()
    // Questions and answers are handled alike, so they share a route, and `kind` chooses the
    // table. Ids are looked up in that table only.
    const rows: (Consult | ConsultAnswer)[] = kind === 'consults' ? consults : consultAnswers
    const row = rows.find((row) => row.id === Number(id))
    // A released question that nobody has answered stays on the page if it has no `kind` of its
    // own: its buttons then give way to the one for a reply.
    if (row && step === 'release') row.isHeld = false
    if (row && step === 'delete') dropRows(rows, (other) => other === row)
    // `answerAsShop` gets the id of a question. The page offers a reply only for those, since the
    // answers it lists are all held and have the other two buttons.
    if (row && step === 'reply') answerAsShop(row.id)
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/reviews/:id/:step{release|delete}', (c) => {
    const review = orderReviews.find(({ id }) => id === Number(c.req.param('id')))
    // The pattern in the path admits only two steps, so whatever isn't `release` is `delete`. The
    // same route serves a held review and a held follow-up: the address doesn't tell which of them
    // was shown.
    if (review) judgeReview(review, c.req.param('step') === 'release')
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/samples/:fileCode', (c) => {
    const sample = samples.find(({ fileCode }) => fileCode === c.req.param('fileCode'))
    // Keeps the first time if the button is pressed again. The time comes from the `now` of
    // `world`, as the page's clock can be moved.
    if (sample) sample.reportedAt ??= now()
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/invoices/:code', (c) => {
    const order = orderOf(c.req.param('code'))
    // Gives no invoice unless the order is done. The next line makes sure that an invoice isn't
    // issued twice.
    const invoice = order?.status === orderStatus.done && invoiceOf(order)
    if (invoice && !invoice.issuedAt) issueInvoice(invoice)
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/titles/:id/:step{approve|refuse}', (c) => {
    const title = invoiceTitles.find(({ id }) => id === Number(c.req.param('id')))
    // 1 means approved and 2 refused. The reports of trials below use these two numbers the other
    // way round.
    if (title) title.auditStatus = c.req.param('step') === 'approve' ? 1 : 2
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/groups/:code', (c) => {
    const group = buyingGroups.find(({ code }) => code === c.req.param('code'))
    // Checks the status again, since the group may have changed after the page was loaded. The
    // present members are passed on for the choice of the stranger who joins.
    if (group && groupStatus(group) === 1) group.memberIds.push(strangerFor(group.memberIds))
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/bargains/:id', (c) => {
    const bargain = bargains.find(({ id }) => id === Number(c.req.param('id')))
    // Collects who has already cut this bargain, for the choice of the next stranger. Without a
    // bargain the result isn't used.
    const friends = bargainCuts.filter(({ bargainId }) => bargainId === bargain?.id).map(({ memberId }) => memberId)
    if (bargain && bargainStatus(bargain) === 1) cutBargain(bargain, strangerFor(friends))
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/trials/:code/:step{won|lost}', (c) => {
    const order = orderOf(c.req.param('code'))
    // `drawnAt` keeps a trial from being drawn a second time, such as when both buttons are
    // pressed on an old page.
    if (order && isTrial(order) && !order.drawnAt) drawTrial(order, c.req.param('step') === 'won')
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/reports/:id/:step{approve|refuse}', (c) => {
    const report = trialReports.find(({ id }) => id === Number(c.req.param('id')))
    // Here 2 means approved and 1 refused, unlike in the titles of invoices. A report without a
    // status is still waiting.
    if (report) report.status = c.req.param('step') === 'approve' ? 2 : 1
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/restock/:mpId', (c) => {
    restock(Number(c.req.param('mpId')))
    saveSoon()
    return c.redirect('/sandbox/')
  })
  .post('/clock/:ms', (c) => {
    const ms = Number(c.req.param('ms'))
    // Zero leads to the reset, and so does text that isn't a number, since `NaN` counts as false
    // too. The button for seven days sends 7 × `day`.
    if (ms) moveClock(ms)
    else resetClock()
    return c.redirect('/sandbox/')
  })
  .post('/reset', (c) => {
    // Clock and tables go back together. The button is a plain form, so this happens at the first
    // click, without a question.
    resetClock()
    resetTables()
    return c.redirect('/sandbox/')
  })
