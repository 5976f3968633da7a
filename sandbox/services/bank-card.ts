/*
 * Lists, checks, adds and removes the bank cards of a logged-in member. Card numbers arrive
 * encrypted, are decrypted and checked here, and leave only in masked form. Adding and removing
 * also consume an identity proof, and both do so after their other checks, so a request refused
 * for another reason never gets as far as the proof.
 */
import type { BankCard as ShownCard, BankCardKind } from '@/api/bank-card'
import { codeScene } from '@/api/codes/member'
import { sameId } from '@/utils/same-id'
import { decryptField } from '../field-key'
import { consumeIdentityProof, decryptMobile } from '../identity'
import { needsLogin, needsUserId, pageResponse, refuse, defineServices, type Call } from '../service'
import {
  bankCards,
  bankCardsOf,
  bankOf,
  dropRows,
  nextId,
  verificationMethods,
  type BankCard,
  type Member,
} from '../world'

const cardKind = { bankCardType: '01', bankCardTypeStr: '储蓄卡' }

function decryptCardNumber({ bankCardNo }: Call['body']) {
  const number = decryptField(bankCardNo)
  // The whole text must be digits, so a number typed with spaces or dashes is refused, not tidied
  // up.
  if (!/^\d{16,19}$/.test(number)) throw refuse('银行卡号为16-19位数字')
  return number
}

function decryptUnboundCardNumber(body: Call['body']) {
  const number = decryptCardNumber(body)
  // This searches the cards of all members, so a number bound by one member can't be added by
  // another, nor twice by the same one.
  if (bankCards.some((card) => card.number === number)) throw refuse('该银行卡已被绑定')
  return number
}

/** Returns a bank card as the app may see it: only with the last four digits of its number. */
const bankCardRow = ({ id, number }: BankCard): ShownCard => ({
  id,
  bankName: bankOf(number).name,
  bankCardTypeStr: cardKind.bankCardTypeStr,
  bankCardNo: '*'.repeat(number.length - 4) + number.slice(-4),
})

/**
 * Another member's card id gets the same refusal as an unknown id, because only the member's own
 * cards are searched.
 */
function ownBankCard(member: Member, id: unknown) {
  const card = bankCardsOf(member.id).find((card) => sameId(card.id, id))
  if (!card) throw refuse('银行卡不存在')
  return card
}

export default defineServices({
  'GET /membra-web/frontapi/mybankcard/card/list': needsLogin(({ member, query }) =>
    pageResponse(bankCardsOf(member.id).map(bankCardRow), query),
  ),
  'GET /membra-web/frontapi/mybankcard/card/get': needsLogin(({ member, query }) =>
    bankCardRow(ownBankCard(member, query.id)),
  ),

  'POST /membra-web/frontapi/mybankcard/number/get': needsLogin(({ body }): BankCardKind => {
    const { id, name, code } = bankOf(decryptCardNumber(body))
    return { id, bankName: name, bankNo: code, ...cardKind }
  }),
  'POST /membra-web/frontapi/mybankcard/card/check': needsLogin(({ body }) => {
    decryptUnboundCardNumber(body)
    decryptMobile(body.mobile)
  }),
  'POST /membra-web/frontapi/mybankcard/card/add': needsUserId(({ member, body }) => {
    if (body.bankCardType !== cardKind.bankCardType) throw refuse('银行卡类型不正确')
    const number = decryptUnboundCardNumber(body)
    const mobile = decryptMobile(body.mobile)
    // Comparing the ticket's number with the submitted one keeps a proof for one mobile number
    // from adding a card with another.
    consumeIdentityProof(
      member,
      body.identification,
      (ticket) =>
        ticket.scene === codeScene.addBankCard &&
        ticket.way === verificationMethods.anyNumber &&
        ticket.mobile === mobile,
    )
    bankCards.unshift({ id: nextId(bankCards), memberId: member.id, number, mobile })
  }),
  'POST /membra-web/frontapi/mybankcard/card/delete': needsUserId(({ member, body }) => {
    const card = ownBankCard(member, body.id)
    consumeIdentityProof(
      member,
      body.identification,
      ({ scene, way }) => scene === codeScene.removeBankCard && way === verificationMethods.payPassword,
    )
    // Rows are compared by identity, so bankCardsOf must hand out the stored objects and not
    // copies of them.
    dropRows(bankCards, (row) => row === card)
  }),
})
