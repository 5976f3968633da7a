/*
 * Serves the operator page and carries out its buttons. The `sections` record ties a URL name to a
 * table: a GET calls `rows` of each section, renders the results and leaves out sections with
 * nothing to show. Each button is a small form that posts section name, row id and action title;
 * the POST handler calls `rows` again, finds the row and runs the function under that title. No
 * rows are kept between the two requests, so ids and titles must come out the same on both calls.
 */
import { Hono } from 'hono'
import { html } from 'hono/html'
import { storyNameOf } from '../control'
import { demoLogin, saveTablesSoon } from '../world'
import { moneyApplicationsSection } from './accounts'
import { returnsSection } from './after-sale'
import { captainsSection } from './captains'
import { prepaidCardProductsSection, equityCardsSection, memberEquityCardsSection, issuedCardsSection } from './cards'
import { couponsSection, discountCodesSection, helpRequestsSection, memberCouponsSection } from './coupons'
import { distributorApplicationsSection } from './distributors'
import { arrivalNoticesSection, shelfBarcodesSection } from './goods'
import { liveRoomsSection } from './lives'
import { clockSection, resetDataSection, latestRequestsSection, shopModeSection } from './sandbox-state'
import { demoDocumentsSection, makerPapersSection } from './makers'
import { accountAppealsSection, verificationCodesSection, membersSection } from './members'
import { merchantEntriesSection } from './merchants'
import { invoicesSection, ordersSection, labSamplesSection, invoiceTitlesSection } from './orders'
import {
  bargainsSection,
  buyingGroupsSection,
  grouponsSection,
  trialReportsSection,
  trialsSection,
  wheelPrizesSection,
} from './promotions'
import { answersToApproveSection, questionsSection } from './questions'
import { commentsToApproveSection, postsToApproveSection } from './posts'
import { reviewsToApproveSection } from './reviews'
import type { Section } from './section'
import { pickupCodesSection, stationParcelsSection } from './stations'

/**
 * Sections in the order in which the page shows them. Their names are part of the buttons' URLs:
 * `/sandbox/orders/<order code>/发货`.
 */
const sections: Record<string, Section> = {
  codes: verificationCodesSection,
  clock: clockSection,
  orders: ordersSection,
  returns: returnsSection,
  applications: moneyApplicationsSection,
  captains: captainsSection,
  makers: makerPapersSection,
  merchants: merchantEntriesSection,
  distributorApplications: distributorApplicationsSection,
  groups: buyingGroupsSection,
  neighbours: grouponsSection,
  stationParcels: stationParcelsSection,
  pickups: pickupCodesSection,
  bargains: bargainsSection,
  trials: trialsSection,
  coupons: couponsSection,
  memberCoupons: memberCouponsSection,
  discountCodes: discountCodesSection,
  boughtCards: prepaidCardProductsSection,
  issuedCards: issuedCardsSection,
  equityCards: equityCardsSection,
  heldEquityCards: memberEquityCardsSection,
  helps: helpRequestsSection,
  reports: trialReportsSection,
  wheel: wheelPrizesSection,
  consults: questionsSection,
  answers: answersToApproveSection,
  reviews: reviewsToApproveSection,
  lives: liveRoomsSection,
  communityPosts: postsToApproveSection,
  communityComments: commentsToApproveSection,
  invoices: invoicesSection,
  titles: invoiceTitlesSection,
  samples: labSamplesSection,
  arrivals: arrivalNoticesSection,
  appeals: accountAppealsSection,
  members: membersSection,
  shopMode: shopModeSection,
  shelves: shelfBarcodesSection,
  cards: demoDocumentsSection,
  requests: latestRequestsSection,
  data: resetDataSection,
}

/**
 * `scroll-padding-top` keeps a jump to `#orders` from ending under the sticky `nav`: 56px clears
 * its single 44px row on a phone, and 160px clears four wrapped rows on a wide screen (4 × 30 + 16
 * = 136). The narrow layout hides the first `tr`, so the header row must stay first in the table.
 */
const styles = html`<style>
  * {
    box-sizing: border-box;
  }
  html {
    scroll-padding-top: 56px;
  }
  body {
    margin: 0 auto;
    max-width: 1080px;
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
    margin: 24px 0 4px;
    font-size: 22px;
  }
  h2 {
    margin: 0 0 8px;
    font-size: 16px;
  }
  nav {
    position: sticky;
    top: 0;
    display: flex;
    gap: 20px;
    margin: 0 -16px;
    padding: 0 16px;
    overflow-x: auto;
    background: #f5f5f5;
    white-space: nowrap;
  }
  nav a {
    color: inherit;
    line-height: 44px;
    text-decoration: none;
  }
  section {
    margin-bottom: 16px;
    padding: 16px;
    border-radius: 12px;
    background: #fff;
  }
  table {
    width: 100%;
    border-collapse: collapse;
  }
  th,
  td {
    min-width: 5em;
    padding: 6px 12px 6px 0;
    border-bottom: 1px solid #eee;
    text-align: left;
    vertical-align: top;
  }
  th,
  .quiet {
    color: #767676;
    font-weight: normal;
  }
  th {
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
    border-radius: 22px;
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
    overflow-wrap: anywhere;
  }
  summary {
    cursor: pointer;
    overflow-wrap: anywhere;
  }
  details:not([open]) .quiet {
    display: -webkit-box;
    overflow: hidden;
    -webkit-box-orient: vertical;
    -webkit-line-clamp: 2;
  }
  pre {
    max-height: 70vh;
    margin: 8px 0;
    overflow: auto;
    font-size: 12px;
    overflow-wrap: anywhere;
    white-space: pre-wrap;
  }
  @media (min-width: 641px) {
    html {
      scroll-padding-top: 160px;
    }
    nav {
      flex-wrap: wrap;
      gap: 0 20px;
      padding-block: 8px;
    }
    nav a {
      line-height: 30px;
    }
  }
  /* On a phone each row is a card, and each cell names its column. */
  @media (max-width: 640px) {
    table,
    tbody,
    tr {
      display: block;
    }
    tr:first-child {
      display: none;
    }
    tr {
      padding: 8px 0;
      border-bottom: 1px solid #eee;
    }
    tr:last-child {
      border-bottom: 0;
    }
    td {
      display: flex;
      gap: 12px;
      padding: 2px 0;
      border: 0;
    }
    td[data-column]::before {
      flex: none;
      width: 7em;
      color: #767676;
      content: attr(data-column);
    }
    td:not([data-column]) {
      flex-wrap: wrap;
    }
    button {
      margin: 4px 0;
      min-height: 44px;
      padding: 0 20px;
    }
  }
</style>`

/**
 * Limits what the page draws, not what can be done: the POST handler searches all rows of the
 * section.
 */
const maxRows = 50

/**
 * Returns the navigation link and the body together, or nothing when the section has neither rows
 * nor an `empty` text.
 */
function renderSection(name: string, { title, rows, empty }: Section, story?: string) {
  let all: ReturnType<typeof rows> = []
  try {
    all = rows(story)
  } catch (error) {
    // A faulty section must not keep the staff from using the others.
    console.error(error)
    // Overwrites the parameter so that the check below doesn't drop the section and the notice
    // appears in place of the table.
    empty = '有记录无法读取，详见服务器日志'
  }
  if (!all.length && !empty) return
  // Columns come from the first row, so the rows of a section should share the same keys; a key
  // found only in a later row gets no column.
  const columns = Object.keys(all[0]?.cells ?? {})
  const hasActions = all.some(({ actions }) => actions)
  const table = html`<table>
    <tr>
      ${columns.map((column) => html`<th>${column}</th>`)}${hasActions && html`<th></th>`}
    </tr>
    ${all.slice(0, maxRows).map(
      (row) =>
        html`<tr>
          ${columns.map((column) => html`<td data-column="${column}">${row.cells[column]}</td>`)}${
            row.actions &&
            html`<td>
              ${availableActions(row.actions).map((action) => renderButton([name, row.id, action], row.question))}
            </td>`
          }
        </tr>`,
    )}
  </table>`
  // With 73 rows the table has 50 and the note says 共 73 条，只显示前 50 条.
  const more = all.length > maxRows && html`<span class="quiet">共 ${all.length} 条，只显示前 ${maxRows} 条</span>`
  return {
    link: html`<a href="#${name}">${title}</a>`,
    body: html`<section id="${name}">
      <h2>${title}</h2>
      ${all.length ? table : html`<span class="quiet">${empty}</span>`}${more}
    </section>`,
  }
}

/**
 * Sections set an action to `undefined` when it doesn't fit the row's state. `flatMap` drops
 * those, so 开播 with `undefined` and 暂停 with a function give just 暂停.
 */
const availableActions = (actions: object) => Object.entries(actions).flatMap(([action, run]) => (run ? action : []))

/**
 * The last path part is both the end of the URL and the button's text. Each part is encoded, since
 * titles hold Chinese text and a slash would otherwise split a part in two. With a `question` the
 * browser asks first, and declining cancels the submit.
 */
const renderButton = (path: (string | number)[], question?: string) =>
  html`<form
    method="post"
    action="/sandbox/${path.map(encodeURIComponent).join('/')}"
    ${question && html`onsubmit="return confirm('${question}')"`}
  >
    <button>${path.at(-1)}</button>
  </form>`

/** The page at `/sandbox/`, on which developers do the work of the retailer's staff. */
export const operatorRoutes = new Hono()
  .get('/', (c) => {
    // The story name from the request's headers is handed to `rows` here, whereas the POST handler
    // calls `rows` without one. `?? []` lets `flatMap` leave out sections that rendered nothing.
    const renderedSections = Object.entries(sections).flatMap(
      ([name, section]) => renderSection(name, section, storyNameOf(c.req.raw.headers)) ?? [],
    )
    return c.html(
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
            <span class="quiet">体验账号 ${demoLogin.mobile}　密码 ${demoLogin.password}</span>
            <nav>${renderedSections.map(({ link }) => link)}</nav>
            ${renderedSections.map(({ body }) => body)}
          </body>
        </html>`,
    )
  })
  .post('/:section/:id/:action', (c) => {
    const { section, id, action } = c.req.param()
    // `Object.hasOwn` keeps inherited names such as `toString` from passing as a section; an
    // unknown name gives no rows, and the request simply ends in the redirect.
    const rows = Object.hasOwn(sections, section) ? sections[section].rows() : []
    // Row ids may be numbers while the URL gives text, hence `String`. A row that has gone since
    // the page was drawn isn't found, and nothing runs.
    const row = rows.find((row) => row.actions && String(row.id) === id)
    // The optional call covers an action that was offered when the page was drawn but has since
    // become `undefined`, such as 暂停 on a live room paused meanwhile.
    if (row?.actions && Object.hasOwn(row.actions, action)) row.actions[action]?.()
    // Actions change shared records, so saving has to follow them; it is requested even when no
    // action ran.
    saveTablesSoon()
    // The redirect makes the browser load the page by GET, so reloading it doesn't repeat the
    // action.
    return c.redirect(`/sandbox/#${encodeURIComponent(section)}`)
  })
