/*
 * Serves the flash sale pages: the time slots, the goods of a slot, and the reminders that members
 * set for them. Only the current and the next sale can be reached; the list of goods finds its
 * sale by the slot's name, and the reminder services by its id. Prices, stock and sold pieces are
 * read anew for each row, so a row follows the clock and the orders. Reminders are kept in one
 * shared array, which the list reads and the two services for members change.
 */
import { seckillStatuses } from '@/api/codes/promotion'
import type { SeckillSlot } from '@/api/seckill'
import { needsLogin, defineAlternatives, refuse, defineServices, type Call } from '../service'
import {
  day,
  productAndSkuById,
  isRunning,
  singleStoreFilter,
  seededInteger,
  now,
  priceOf,
  roundYuan,
  seckillReminders,
  currentAndNextSeckills,
  soldPieceCountIn,
  startOfDay,
  stockOf,
  timeText,
  type Member,
  type Promotion,
} from '../world'

/**
 * Returns the name of a flash sale's time slot, such as "明日10:00". Requests for the sale's goods name the sale by this
 * text.
 */
const slotName = ({ startTime }: Promotion) =>
  (startTime >= startOfDay() + day ? '明日' : '') + timeText(startTime).slice(11, 16)

/**
 * Returns -1 if there is no such reminder. The ids in a request may be text, so they are converted
 * before the comparison. Guests have no member id and therefore match none of the reminders that
 * are saved below.
 */
const reminderIndexOf = (memberId: number | undefined, { body }: Pick<Call, 'body'>) =>
  seckillReminders.findIndex(
    (reminder) =>
      reminder.memberId === memberId &&
      reminder.seckillId === Number(body.hermesId) &&
      reminder.productId === Number(body.mpId),
  )

/**
 * Expects the id of an existing product. The prices shown are those of its first variant: with a
 * sale price of 100 and a `factor` of 0.5, the row shows 50 beside the normal 100.
 */
function seckillRow(seckill: Promotion, productId: number, areaCode: unknown, member?: Member) {
  const { product } = productAndSkuById(productId)!
  const [sku] = product.skus
  const sold = soldPieceCountIn(seckill, sku.id)
  const { sale } = priceOf(product, sku, areaCode, undefined, seckill.id)
  // One variant with stock in the region is enough to keep the product on sale.
  const isSoldOut = product.skus.every((sku) => !stockOf(product, sku, areaCode))
  // `soldOut` is also 1 when the sale's own limit is reached, even if the warehouse has more.
  // `applyNotifyNum` adds the saved reminders to a seeded number, so 120 becomes 121 after the
  // first one.
  return {
    mpId: product.id,
    hermesId: seckill.id,
    scheduleId: seckill.id,
    mpName: product.name,
    mpMainPicture: product.pictures[0],
    status: isRunning(seckill) ? seckillStatuses.running : seckillStatuses.toCome,
    soldOut: isSoldOut || sold >= seckill.stock ? 1 : 0,
    notifyApplied: reminderIndexOf(member?.id, { body: { hermesId: seckill.id, mpId: productId } }) >= 0 ? 1 : 0,
    applyNotifyNum:
      seededInteger(3, 400, 'reminders', seckill.id, productId) +
      seckillReminders.filter((row) => row.seckillId === seckill.id && row.productId === productId).length,
    storeLimit: seckill.stock,
    storeSold: sold,
    hermesPrice: roundYuan(sale * seckill.factor),
    productSalePrice: sale,
  }
}

export const alternatives = defineAlternatives({
  // Before a flash sale begins, a real service may send a `storeLimit` of 0.
  'GET /hermes-web/frontapi/seckill/mp/list': ({ data }) => {
    for (const row of data) if (row.status === seckillStatuses.toCome) row.storeLimit = 0
  },
})

export default defineServices({
  'GET /hermes-web/frontapi/seckill/time/list': (): SeckillSlot[] =>
    currentAndNextSeckills().map((seckill) => ({
      time: slotName(seckill),
      status: isRunning(seckill) ? seckillStatuses.running : seckillStatuses.toCome,
      dateTimeInMillis: seckill.startTime,
      now: now(),
    })),
  'GET /hermes-web/frontapi/seckill/mp/list': ({ query, member }) => {
    const seckill = currentAndNextSeckills().find((seckill) => slotName(seckill) === query.time)
    const isShown = singleStoreFilter(query)
    // A slot name that fits neither sale, such as one from a page left open too long, gives an
    // empty list and no error. The row function then isn't called, so it can rely on `seckill`.
    const shown = seckill?.productIds.filter((productId) => isShown({ productId })) ?? []
    return shown.map((id) => seckillRow(seckill!, id, query.areaCode, member))
  },
  'POST /hermes-web/frontapi/seckill/user/modify/add': needsLogin(({ body, member }) => {
    const seckill = currentAndNextSeckills().find(({ id }) => id === Number(body.hermesId))
    if (!seckill?.productIds.includes(Number(body.mpId))) throw refuse('该场秒杀已结束')
    // Setting the same reminder again succeeds without saving it twice, which would raise the
    // number of reminders shown.
    if (reminderIndexOf(member.id, { body }) < 0)
      seckillReminders.push({ memberId: member.id, seckillId: seckill.id, productId: Number(body.mpId) })
  }),
  'POST /hermes-web/frontapi/seckill/user/modify/delete': needsLogin(({ body, member }) => {
    const index = reminderIndexOf(member.id, { body })
    // Without this check, an index of -1 would make `splice` remove the last reminder of the
    // array, which may be another member's.
    if (index >= 0) seckillReminders.splice(index, 1)
  }),
})
