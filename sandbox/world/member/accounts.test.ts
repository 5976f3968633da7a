/*
 * Checks how points, growth and money are booked, from whole orders down to single transactions.
 * The order tests buy through the shop's HTTP routes, then call `payOrder`, `finishOrder` or
 * `cancelOrder` directly and compare the accounts of buyer and sharer with earlier readings. The
 * tests of applications work on a maker account that is filled before each of them, and the last
 * test replays the demo members' transactions. Amounts of money are in cents, but the commission
 * list answers in yuan.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import type { CommissionFlow } from '@/api/commission'
import { app } from '../../app'
import { logInMember, setPayPassword, encrypted, type Shopper } from '../../testing'
import {
  accountOf,
  addMoneyApplication,
  balanceOf,
  addTransactionsIfCovered,
  transactions,
  transactionsOf,
  cancelOrder,
  finishOrder,
  productByName,
  decideOnMoneyApplication,
  members,
  moneyAccounts,
  orderByCode,
  payOrder,
  amountsByPot,
  type AccountKind,
  type NewTransaction,
  type Order,
} from '..'

const checkoutPath = '/frontier-trade-web/frontapi/checkout'
const returnsPath = '/oms-api/frontapi/myreverseordercenter'
/**
 * The order matters: the tests read the wallet at index 2, and points and growth as the first two
 * balances.
 */
const accountKinds = ['points', 'growth', ...moneyAccounts] as const
const [buyerId, sharerId] = [10001, 10002]

const availableBalances = (memberId: number) => accountKinds.map((account) => balanceOf(memberId, account))
/**
 * Leaves out the other pots, so that `toEqual` can compare exactly these three amounts.
 */
const accountAmounts = (memberId: number, account: AccountKind) => {
  const { free, frozen, earned } = accountOf(memberId, account)
  return { free, frozen, earned }
}

/** Buys two pans that a friend has recommended. Points, wallet and commission pay a part of the price. */
async function buyRecommendedGoods(shopper: Shopper): Promise<Order> {
  const friend = await logInMember('13900000000')
  const [{ id: storeMpId }] = productByName('麦饭石不粘平底锅').skus
  const share = { type: 2, bizValue: String(storeMpId) }
  const agentShareCode = (await friend.post('/social-web/frontapi/common/share/code/add', share)).data.shareCode
  const wanted = { businessType: 10, mpList: [{ storeMpId, num: 2 }] }
  const { sessionId } = (await shopper.post(`${checkoutPath}/initorder/post`, wanted)).data
  for (const paymentSource of ['point', 'wallet', 'commission'])
    await shopper.post(`${checkoutPath}/user/${paymentSource}/update`, { sessionId, checked: 1 })
  await setPayPassword(shopper, members[0].mobile, '135790')
  // The password is checked for this checkout session, and the `sign` from the answer has to go
  // along with the order.
  const password = await encrypted('135790')
  const proof = await shopper.post('/membra-web/frontapi/verifi/paypassword/validate/get', { password, sessionId })
  const submission = { sessionId, agentShareCode, sign: proof.data.sign }
  return orderByCode((await shopper.post(`${checkoutPath}/submitorder/post`, submission)).data.orderCode)!
}

/**
 * Takes a return through its steps in order: request, consent, parcel details, then receipt with
 * refund. The claimed 999 plays no part in the expectations, which read `order.refunded` instead.
 */
async function returnOnePiece(shopper: Shopper, { code: orderCode, lines }: Order) {
  const itemList = [{ soItemId: lines[0].id, returnProductItemNum: 1, returnReason: 1, applyUnionReturnAmount: 999 }]
  const [id] = (await shopper.post(`${returnsPath}/order/return/add`, { orderCode, type: 3, itemList })).data
  const decideOnReturn = (step: string) =>
    app.request(`http://shop.test/sandbox/returns/${id}/${encodeURIComponent(step)}`, { method: 'POST' })
  await decideOnReturn('同意')
  const { returnCode } = (await shopper.get(`${returnsPath}/order/return/get`, { id })).data
  const shipment = { returnCode, deliveryCompanyId: 1, courierNumber: 'SF12345678' }
  await shopper.post(`${returnsPath}/edit/logistics/update`, shipment)
  await decideOnReturn('收货并退款')
}

describe('an order', () => {
  test('that is cancelled gives back all points, money and commission, and records each step', async () => {
    const shopper = await logInMember()
    // Both readings must precede the purchase, because submitting the order already takes the
    // buyer's amounts.
    const before = availableBalances(buyerId)
    const earlier = accountAmounts(sharerId, 'commission')
    const order = await buyRecommendedGoods(shopper)
    const { points, wallet, commission } = order.taken!
    // `addTransaction` records nothing for an amount of 0, so without this check a missing step in
    // the list below would be hard to explain.
    expect([points, wallet, commission].every((amount) => amount > 0)).toBe(true)
    expect(balanceOf(buyerId, 'wallet')).toBe(before[2] - wallet)
    payOrder(order)
    const [share] = order.earnings![0].shares
    expect(accountAmounts(sharerId, 'commission')).toMatchObject({ free: earlier.free, frozen: earlier.frozen + share })

    cancelOrder(order)
    // The second call must add nothing. Otherwise the restored amounts would be too high and the
    // list of steps too long.
    cancelOrder(order)
    expect(availableBalances(buyerId)).toEqual(before)
    expect(accountAmounts(sharerId, 'commission')).toEqual(earlier)
    // Reads the table itself, which keeps the order of booking, whereas `transactionsOf` sorts the
    // newest first. The freeze and the drop belong to the sharer, the other steps to the buyer.
    const steps = transactions
      .filter(({ orderCode }) => orderCode === order.code)
      .map(({ account, move }) => `${account} ${move}`)
    expect(steps).toEqual([
      'points spend',
      'commission spend',
      'wallet spend',
      'commission freeze',
      'points restore',
      'commission restore',
      'wallet restore',
      'commission drop',
    ])
  })

  test('can be paid with a captain’s commission, too, and gives it back when it is cancelled', async () => {
    // Withdraws all but 500 cents, so that the expected sums don't depend on the demo balance.
    // That balance must be at least 500, since a negative amount throws.
    const rest = {
      memberId: buyerId,
      reason: '提现',
      account: 'commission',
      amount: balanceOf(buyerId, 'commission') - 500,
    }
    const earned = { memberId: buyerId, reason: '团长佣金', account: 'captain', amount: 2457 }
    addTransactionsIfCovered(
      { ...rest, move: 'withdraw' } as NewTransaction,
      { ...earned, move: 'earn' } as NewTransaction,
    )
    const shopper = await logInMember()
    const order = await buyRecommendedGoods(shopper)
    // The 2457 cents booked for `captain` count towards `commission`: 500 + 2457 = 2957, all of
    // which the order uses up.
    expect([order.bill!.commission, balanceOf(buyerId, 'commission')]).toEqual([2957, 0])
    const commissionListPath = '/hermes-web/frontapi/communitygrouponcommission/flow/list'
    const loadCommissionTransactions = async () =>
      ((await shopper.get(commissionListPath, { type: 9 })).data as CommissionFlow[])
        .map(({ typeStr, accountProcessTypeStr, changeAmount }) => [typeStr, accountProcessTypeStr, changeAmount])
        .toSorted()
    expect(await loadCommissionTransactions()).toContainEqual(['下单抵扣佣金', '抵扣', 29.57])
    cancelOrder(order)
    expect(await loadCommissionTransactions()).toContainEqual(['下单抵扣佣金', '订单回滚', 29.57])
    expect(balanceOf(buyerId, 'commission')).toBe(2957)
  })

  test('pays the sharer’s commission only once when it is received, and takes a part back after a return', async () => {
    const shopper = await logInMember()
    const { free, frozen, earned } = accountAmounts(sharerId, 'commission')
    const order = await buyRecommendedGoods(shopper)
    // Read after the purchase, which has already taken points, and before the payment, so that the
    // difference below is only what the order earns.
    const [points, growth] = availableBalances(buyerId)
    const paid = order.bill!.final
    payOrder(order)
    finishOrder(order)
    finishOrder(order)
    const [share] = order.earnings![0].shares
    // The share passes through `frozen` and ends in `free`, so `frozen` is back at its first
    // value. A second release would show here.
    expect(accountAmounts(sharerId, 'commission')).toEqual({ free: free + share, frozen, earned: earned + share })
    // One point for each full yuan: 12,345 cents paid give 123 points and as much growth.
    expect(availableBalances(buyerId).slice(0, 2)).toEqual(
      [points, growth].map((balance) => balance + Math.floor(paid / 100)),
    )

    await returnOnePiece(shopper, order)
    // One of two pieces goes back, so half of the share stays. For a share of 1001 cents,
    // `Math.round` keeps 501 and 500 are taken back from both `free` and `earned`.
    const half = Math.round(share / 2)
    expect(accountAmounts(sharerId, 'commission')).toEqual({ free: free + half, frozen, earned: earned + half })
    // Rounds down what remains paid, not the refund: 12,345 less 6,150 cents leaves 61 points,
    // whereas 123 − 61 would be 62.
    expect(balanceOf(buyerId, 'growth') - growth).toBe(Math.floor((paid - order.refunded!) / 100))
  })
})

describe('money in an account', () => {
  const applyForWithdrawal = (amount: number) =>
    addMoneyApplication({ memberId: sharerId, account: 'maker', kind: 'withdrawal', amount })
  const makerAccount = () => accountOf(sharerId, 'maker')

  // The tests expect absolute amounts, so the maker account must be empty before this. Rows left
  // over from another test would raise `earned` to 20,000.
  beforeEach(() => {
    addTransactionsIfCovered({ memberId: sharerId, account: 'maker', move: 'earn', amount: 10_000, reason: '小店收入' })
  })

  // The first application leaves 2000 of the 10,000 cents, so the second would end at −6000 and
  // gives `undefined`.
  test('can’t be withdrawn or spent beyond the balance by two transactions at once', async () => {
    expect([applyForWithdrawal(8000), applyForWithdrawal(8000)]).toEqual([
      expect.objectContaining({ amount: 8000 }),
      undefined,
    ])
    const spend = { memberId: sharerId, account: 'maker', move: 'spend', amount: 1500, reason: '订单抵扣' } as const
    // One spend of 1500 is covered by the remaining 2000, but two aren't. Both rows are removed
    // again, hence `spent: 0` below, and `accountOf` must notice that the table has shrunk and
    // count anew.
    expect(addTransactionsIfCovered(spend, spend)).toBe(false)
    expect(makerAccount()).toMatchObject({ free: 2000, onWay: 8000, spent: 0, earned: 10_000 })
    // Amounts that are negative or not whole throw before any row is added, unlike a low balance,
    // which only gives `undefined`.
    for (const amount of [-1, 0.5, NaN]) expect(() => applyForWithdrawal(amount)).toThrow("can't be booked")
  })

  test('comes back when its withdrawal is refused, but not after it was paid out', () => {
    const [refused, paid] = [applyForWithdrawal(3000)!, applyForWithdrawal(2000)!]
    decideOnMoneyApplication(refused, false, '账户不符')
    // Has no effect, since the application is no longer open.
    decideOnMoneyApplication(refused, true)
    // Runs once for each letter, so five times. If each call were booked, `onWay` would sink to
    // −8000 and `withdrawn` would rise to 10,000.
    for (const _ of 'twice') decideOnMoneyApplication(paid, true)
    expect(makerAccount()).toMatchObject({ free: 8000, onWay: 0, withdrawn: 2000, earned: 10_000 })
    const recharge = { memberId: sharerId, account: 'wallet', kind: 'recharge', amount: 500 } as const
    const application = addMoneyApplication(recharge)!
    // An open recharge has no transaction. Unlike a withdrawal, it touches the balance only when
    // it is approved.
    expect(balanceOf(sharerId, 'wallet')).toBe(0)
    decideOnMoneyApplication(application, true)
    expect(balanceOf(sharerId, 'wallet')).toBe(500)
  })
})

test('the demo members’ transactions add up to their balances, and never leave one below zero', () => {
  for (const { id: memberId } of members)
    for (const account of accountKinds) {
      const rows = transactionsOf(memberId, account).toReversed()
      // Adds up each run of rows from the oldest on, to find a balance that was below zero only
      // for a while. The leading 0 keeps the result at 0 for an account without rows.
      const lowest = Math.min(0, ...rows.map((_, index) => amountsByPot(rows.slice(0, index + 1)).free))
      // Member and account are part of the comparison so that a failure names them.
      expect({ memberId, account, lowest }).toEqual({ memberId, account, lowest: 0 })
      // Compares the sums that `accountOf` keeps between calls with a fresh count of the same
      // rows.
      expect(accountOf(memberId, account)).toMatchObject(amountsByPot(rows))
    }
})
