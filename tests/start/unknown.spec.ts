import { expect, setProductBlocks, test } from '../shopper'

interface Case {
  address: string
  /** Blocks of which the product page consists. If missing, the page has its usual blocks. */
  blocks?: string[]
  /** Request that gets no response. */
  call: RegExp
  /** Text that the page shows without the response. */
  shown: string | RegExp
  /** Text that would be a guess without the response, such as "暂无回答" (no answers yet). The page must not show it. */
  guess: string | RegExp
}

const shirt = '/#/product/detail?mpId=1501020300'
const cases: Record<string, Case> = {
  'the number of finished bargains': {
    address: '/#/hermes/bargain-detail?mpId=1101040500&hermesId=2300013',
    call: /bargain\/order\/success/,
    shown: '返回全部砍价商品',
    guess: '人已砍成',
  },
  'the questions to buyers': {
    address: shirt,
    call: /product\/comment\/info\/get/,
    shown: '问大家',
    guess: '暂无回答',
  },
  'similar goods': {
    address: shirt,
    blocks: ['product-info', 'shop-recommend'],
    call: /recommend\/mp\/list/,
    shown: /相似商品.+相似商品/, // the title is shown in the tab, and again in the block
    guess: '暂无数据',
  },
  'the pickup station': {
    address: '/#/community-groupon/list',
    call: /mystation\/station\/get/,
    shown: '自提点：',
    guess: '请选择自提点',
  },
}

for (const [name, { address, blocks, call, shown, guess }] of Object.entries(cases))
  test(`the page claims nothing about ${name} before the response arrives`, async ({ page, sandbox }) => {
    await sandbox.logIn(page, { mobile: '13800000000' })
    if (blocks) await setProductBlocks(sandbox, ...blocks)
    const request = page.waitForRequest(call)
    await page.route(call, () => {})
    await page.goto(address)
    const shownPage = page.locator('.page')
    await request
    await expect(shownPage).toContainText(shown)
    await expect(shownPage).not.toContainText(guess)
  })

test('a link to a record that doesn’t exist says so once, and offers a way on', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  for (const address of ['/community/message-detail', '/my-order/sell-progress?id=99999']) {
    await page.goto('about:blank')
    await page.goto(`/#${address}`)
    await expect(page.getByText(/不存在/)).toHaveCount(1)
    await expect(page.getByRole('button', { name: '去逛逛' })).toHaveCount(1)
  }
})
