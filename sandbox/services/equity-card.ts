/*
 * Shows members the equity cards that they have, had or can get, and hands out those that don't
 * have to be bought. The world keeps a grant for each time a member gets or renews a card. The
 * latest grant of a card decides whether it is valid, renewable or still on offer, while the
 * record list shows the earlier ones too. Receiving a card checks the member's progress first and
 * only then adds a grant.
 */
import type { EquityCard } from '@/api/equity-card'
import type { EquityCardRecord } from '@/api/equity-record'
import { needsLogin, defineAlternatives, pageResponse, paginate, refuse, defineServices } from '../service'
import {
  balanceOf,
  canRenewEquityCard,
  couponOffers,
  equityCardById,
  equityCards,
  latestEquityCardGrant,
  latestEquityCardGrantsOf,
  isGrantValid,
  moneySpentOnCompletedOrders,
  grantEquityCard,
  equityCardGrantsOf,
  equityCardReceiveTypes,
  toYuan,
  type EquityCardGrant,
  type EquityCard as Card,
  type Member,
} from '../world'
import { couponOfferRow } from './coupon'

/**
 * Returns the member's spending or points, whichever the card requires. `undefined` for cards that require neither.
 * Equity cards give members benefits, such as coupons.
 */
function progressTowardsCard({ receiveType }: Card, { id }: Member) {
  // The result is compared directly with the card's `receiveValue`, so both must be in the same
  // unit: money for spending, a number of points otherwise.
  if (receiveType === equityCardReceiveTypes.bySpending) return moneySpentOnCompletedOrders(id)
  return receiveType === equityCardReceiveTypes.byPoints ? balanceOf(id, 'points') : undefined
}

const equityCardFields = ({ id, no, name, picture, receiveType, receiveValue, interests }: Card): EquityCard => ({
  id,
  no,
  name,
  backgroundUrl: picture,
  receiveType,
  receiveValue,
  interests,
})

/**
 * The order of the fields matters: `id` comes after the spread and replaces the card's id with
 * that of the grant. The card's own id remains available as `cardId`.
 */
const ownEquityCardRow = (grant: EquityCardGrant): EquityCard => ({
  ...equityCardFields(equityCardById(grant.cardId)!),
  id: grant.id,
  cardId: grant.cardId,
  realExpirationTime: grant.endTime,
})

/**
 * Combines a card with the member's latest grant. The flags are numbers, 0 or 1. `isReceive` stays
 * 1 after the grant has run out, and `isEffective` is also 1 for a member who never had the card,
 * so the two have to be read together. `expirationTime` is the end of the grant, whereas
 * `expirationTimeLong` is the length of the term.
 */
function cardDetail(card: Card, member: Member): EquityCard {
  const latestGrant = latestEquityCardGrant(member.id, card.id)
  const offers = couponOffers.filter(({ equityCardId }) => equityCardId === card.id)
  return {
    ...equityCardFields(card),
    currentValue: progressTowardsCard(card, member),
    expirationTime: latestGrant?.endTime,
    expirationTimeLong: card.term,
    isEffective: Number(!latestGrant || isGrantValid(latestGrant)),
    isReceive: Number(!!latestGrant),
    canRenew: Number(!!latestGrant && canRenewEquityCard(card, latestGrant)),
    information: card.information,
    coupons: offers.map((offer) => couponOfferRow(offer, member)),
  }
}

/**
 * Takes any value as an id, since it comes straight from a query or a body, and refuses unknown
 * ones. Callers can rely on getting a card.
 */
function existingEquityCard(id: unknown) {
  const card = equityCardById(id)
  if (!card) throw refuse('权益卡不存在或已下架')
  return card
}

/** Whether a card is offered to the member. A card that they have or had is offered only if it can be renewed. */
const isOffered = (card: Card, { id }: Member) => {
  const latestGrant = latestEquityCardGrant(id, card.id)
  return !latestGrant || canRenewEquityCard(card, latestGrant)
}

export const alternatives = defineAlternatives({
  // A real service may send the member's spending and points with the first page only.
  'GET /membra-web/frontapi/myequitycard/center/list': ({ data }, { query }) =>
    Number(query.page) > 1 ? { code: '0', data: { details: data.details } } : undefined,
})

/**
 * The lists of own and invalid cards split the same latest grants by validity, so a card appears
 * in one of them and never in both.
 */
export default defineServices({
  'GET /membra-web/frontapi/myequitycard/card/list': needsLogin(({ query, member }) =>
    pageResponse(latestEquityCardGrantsOf(member.id).filter(isGrantValid), query, ownEquityCardRow),
  ),
  'GET /membra-web/frontapi/myequitycard/invalid/list': needsLogin(({ query, member }) =>
    pageResponse(
      latestEquityCardGrantsOf(member.id).filter((grant) => !isGrantValid(grant)),
      query,
      ownEquityCardRow,
    ),
  ),
  'GET /membra-web/frontapi/myequitycard/card/get': needsLogin(({ query, member }) =>
    cardDetail(existingEquityCard(query.id), member),
  ),
  'POST /membra-web/frontapi/myequitycard/bind/update': needsLogin(({ body, member }) => {
    const card = existingEquityCard(body.id)
    // This check comes before the one for an existing grant, so a card for sale is refused here
    // even if the member already has it.
    if (card.receiveType === equityCardReceiveTypes.bought) throw refuse('请先开通该权益卡')
    // After a double tap, the second request does nothing, since the member already has the card.
    if (latestEquityCardGrant(member.id, card.id)) return
    // A card that requires nothing compares 0 with 0 and passes. With 500 points required, 499 are
    // refused and 500 are enough.
    if ((progressTowardsCard(card, member) ?? 0) < (card.receiveValue ?? 0)) throw refuse('还未达到领取条件')
    grantEquityCard(member.id, card)
  }),

  'GET /membra-web/frontapi/myequitycard/center/list': needsLogin(({ query, member }) => {
    // Cards that aren't offered are removed before paging, so `total` counts only the offered
    // ones.
    const { rows, total } = paginate(
      equityCards.filter((card) => isOffered(card, member)),
      query,
    )
    // Here `expirationTime` is the length of the card's term, not a point in time as in the card
    // detail, because the member may have no grant yet.
    const list = rows.map((card) => ({ ...equityCardFields(card), expirationTime: card.term }))
    return {
      details: { list, total },
      orderMoney: moneySpentOnCompletedOrders(member.id),
      totalPoint: balanceOf(member.id, 'points'),
    }
  }),
  'GET /membra-web/frontapi/myequitycard/record/list': needsLogin(({ query, member }) =>
    pageResponse(equityCardGrantsOf(member.id), query, ({ cardId, price, time }): EquityCardRecord => {
      // Each grant gives a record, so a renewed card appears once per payment. The name and term
      // come from the card, the price and time from the grant.
      const { name, term } = equityCardById(cardId)!
      return { name, expirationTime: term, price: toYuan(price), bindTime: time }
    }),
  ),
})
