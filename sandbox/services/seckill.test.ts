/*
 * Checks flash sales from the shopper's side: prices, lists and orders have to agree about which
 * sale is running and what is left of it. The tests steer the sandbox directly, by moving its
 * clock, replacing a sale's goods or adding sold pieces, and then read the effect through the
 * services. That state is shared, so each test asks again for the current and next sale, and those
 * that replace a sale's goods put them back at the end.
 */
import { expect, it } from 'vitest'
import { newShopper } from '../testing'
import {
  restockedPieces,
  soldPieces,
  productByName,
  productAndSkuById,
  moveClock,
  now,
  orders,
  currentAndNextSeckills,
  soldPieceCountIn,
} from '../world'

const guest = newShopper()

it('when a flash sale ends, its price, its tag and its place in the list disappear together', async () => {
  const [running, next] = currentAndNextSeckills()
  const loadPrice = async (ids: number) =>
    (await guest.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids })).data[0]
  // Takes a product that isn't in the next sale as well. Otherwise it could keep its tag and its
  // place in the list after the clock moves.
  const mpId = running.productIds.find((id) => !next.productIds.includes(id))!
  expect((await loadPrice(mpId)).hermesPriceTag).toBe('秒杀价')
  // Goes to one second after the end of the sale. The difference is taken from the sandbox's own
  // clock, which earlier tests may have moved.
  moveClock(running.endTime - now() + 1000)
  expect((await loadPrice(mpId)).hermesPriceTag).not.toBe('秒杀价')
  const [slot] = (await guest.get('/hermes-web/frontapi/seckill/time/list')).data
  const goods = (await guest.get('/hermes-web/frontapi/seckill/mp/list', { time: slot.time })).data
  expect(goods.map((row: { mpId: number }) => row.mpId)).not.toContain(mpId)
})

it('a product opened from a coming flash sale shows it as announced, and its price once it starts', async () => {
  const [running, next] = currentAndNextSeckills()
  // The product must not be in the running sale, whose price would otherwise show where the test
  // expects none.
  const mpId = next.productIds.find((id) => !running.productIds.includes(id))!
  const loadPriceRow = async (hermesId?: number) =>
    (
      await guest.get('/social-web/frontapi/searchresult/mp/pricestock/list', {
        ids: mpId,
        ...(hermesId && { hermesId }),
      })
    ).data[0]
  // Without a sale's id, the price row doesn't mention the coming sale. Only a request that names
  // the sale gets the announcement, and the goods can't be added to the cart yet.
  expect((await loadPriceRow()).hermesId).not.toBe(next.id)
  expect(await loadPriceRow(next.id)).toMatchObject({
    hermesId: next.id,
    hermesStatus: 2,
    hermesStockNum: 5,
    canAddCart: false,
  })
  // Moves the clock to the exact start, so the first moment already belongs to the sale. From then
  // on, naming the sale makes no difference to the row.
  moveClock(next.startTime - now())
  expect(await loadPriceRow(next.id)).toMatchObject({ hermesId: next.id, hermesStatus: 4 })
  expect(await loadPriceRow(next.id)).toEqual(await loadPriceRow())
})

it('goods in a flash sale are left out of group purchases and of promotions with a minimum amount', async () => {
  const [running] = currentAndNextSeckills()
  const loadGroupBuyGoods = async () =>
    (await guest.get('/hermes-web/frontapi/collage/mp/list')).data as { mpId: number }[]
  const loadPromotedGoods = async (promotionIds: number) =>
    (await guest.get('/search/frontapi/search/list', { promotionIds, pageNum: 1, pageSize: 10 })).data.productList
  const [{ mpId }] = await loadGroupBuyGoods()
  const { productIds } = running
  // Puts a group purchase product into the running sale by changing the shared object. The same is
  // done below with a promoted product, and the original list is put back last.
  running.productIds = [mpId]
  expect((await loadGroupBuyGoods()).map((row) => row.mpId)).not.toContain(mpId)
  const [counted] = await loadPromotedGoods(1700001)
  running.productIds = [counted.mpId]
  expect((await loadPromotedGoods(1700001)).map((row: { mpId: number }) => row.mpId)).not.toContain(counted.mpId)
  running.productIds = productIds
})

it('flash sale goods that are sold out in one region can still be bought in others', async () => {
  const [{ time }] = (await guest.get('/hermes-web/frontapi/seckill/time/list')).data
  const loadSeckillGoods = async (areaCode: number) =>
    (await guest.get('/hermes-web/frontapi/seckill/mp/list', { time, areaCode })).data as Record<string, number>[]
  const { mpId } = (await loadSeckillGoods(310115)).find(({ soldOut }) => !soldOut)!
  // Sells out every variant, since a product counts as sold out only when none of its variants has
  // stock. All the pieces are taken from one warehouse, so regions that are supplied from
  // elsewhere keep theirs.
  for (const { id: skuId } of productAndSkuById(mpId)!.product.skus) soldPieces.push({ skuId, warehouse: 5, num: 999 })
  const rows = [await loadSeckillGoods(310115), await loadSeckillGoods(510104)].map((list) =>
    list.find((row) => row.mpId === mpId)!,
  )
  expect(rows.map(({ soldOut }) => soldOut)).toEqual([0, 1])
})

it(
  'of a thousand simultaneous buyers, exactly a hundred get the hundred pieces of a flash sale',
  { timeout: 120_000 },
  async () => {
    const [running] = currentAndNextSeckills()
    const { skus, id } = productByName('麦饭石不粘平底锅')
    const { stock, productIds } = running
    Object.assign(running, { stock: 100, productIds: [id] })
    // Raises the limit until 100 pieces are left, whatever already counts as sold. With 7 sold
    // pieces, for example, it would end at 107.
    while (running.stock - soldPieceCountIn(running, skus[0].id) < 100) running.stock++
    // Adds far more ordinary stock than the sale may sell, so that the limit of the sale decides
    // who gets a piece and not an empty warehouse.
    restockedPieces.push({ skuId: skus[0].id, num: 500 })
    const checkout = '/frontier-trade-web/frontapi/checkout'
    // All checkouts are opened before the first order is submitted. Each buyer has an account and
    // a checkout session of their own, so the thousand orders below compete only for the goods.
    const buyers = await Promise.all(
      Array.from({ length: 1000 }, async () => {
        const buyer = newShopper()
        buyer.useToken((await buyer.post('/sandbox/control/session', { hasAddresses: true })).data.ut)
        const wanted = { businessType: 10, mpList: [{ storeMpId: skus[0].id, num: 1 }] }
        const { sessionId } = (await buyer.post(`${checkout}/initorder/post`, wanted)).data
        return { buyer, sessionId }
      }),
    )
    const before = orders.length
    const responses = await Promise.all(
      buyers.map(({ buyer, sessionId }) => buyer.post(`${checkout}/submitorder/post`, { sessionId })),
    )
    expect(responses.filter(({ code }) => code === '0')).toHaveLength(100)
    // Counts the orders themselves, too, since a refused buyer must not leave one behind.
    expect(orders.length - before).toBe(100)
    const [{ time }] = (await guest.get('/hermes-web/frontapi/seckill/time/list')).data
    const goods = (await guest.get('/hermes-web/frontapi/seckill/mp/list', { time })).data
    // The row counts the pieces that were sold before the test as well, so it has to reach the
    // whole raised limit and not just 100.
    expect(goods.find(({ mpId }: { mpId: number }) => mpId === id)).toMatchObject({
      soldOut: 1,
      storeSold: running.stock,
    })
    Object.assign(running, { stock, productIds })
  },
)
