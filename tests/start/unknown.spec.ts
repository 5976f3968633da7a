import type { PageName } from '@/kit/pages'
import { expect, openHome, openPage, test } from '../shopper'

interface Case {
  page: PageName
  params?: object
  /** The answer that is out. */
  call: RegExp
  /** What is there without it. */
  shown: string | RegExp
  /** What only that answer could tell. */
  untold: string | RegExp
}

const shirt = { mpId: 1501020300 }
const cases: Record<string, Case> = {
  'how many have bargained': {
    page: 'HermesBargainDetail',
    params: { mpId: 1101040500, hermesId: 2300013 },
    call: /bargain\/order\/success/,
    shown: '返回全部砍价商品',
    untold: '人已砍成',
  },
  'what buyers were asked': {
    page: 'ProductDetail',
    params: shirt,
    call: /product\/comment\/info\/get/,
    shown: '问大家',
    untold: '暂无回答',
  },
  'similar goods': {
    page: 'ProductDetail',
    params: shirt,
    call: /recommend\/mp\/list/,
    shown: /相似商品.+相似商品/, // its tab and its block
    untold: '暂无数据',
  },
  'where somebody picks up': {
    page: 'CommunityGrouponList',
    call: /mystation\/station\/get/,
    shown: '自提点：',
    untold: '请选择自提点',
  },
}

for (const [name, { page: target, params, call, shown, untold }] of Object.entries(cases))
  test(`while nobody knows ${name}, nothing is told of it`, async ({ page, sandbox }) => {
    await openHome(page)
    await sandbox.logIn(page, '13800000000')
    const asked = page.waitForRequest(call)
    await page.route(call, () => {})
    await openPage(page, target, params)
    const shownPage = page.locator(`[data-page=${target}]`)
    await asked
    await expect(shownPage).toContainText(shown)
    await expect(shownPage).not.toContainText(untold)
  })
