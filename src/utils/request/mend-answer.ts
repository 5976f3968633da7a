import { isRecord } from '../form-has-value'

const beginnings = /^(?:is|can|has|need|allow|un|actualReturn|amountShare)[A-Z]/
const endings =
  'pricesale amount[12] accum payment tax taxsnapshot integration deposit depositswell due ' +
  '(?:face|invoice|rewards|distribution|receive|user|growth|title)value pmpaidbyaccount freight wallet share ' +
  'discount rule salecom deliveryinfo distribution switch source types? status state style setting mode flag level ' +
  'sort index scope sex seniority category direction positi?on path like collection applied expired out groupon station ' +
  'nums? (?:^|[^c])counts? (?:order|satisfy)number quantity volume4sale sold score typeofproduct total page limit rate ' +
  'points? distance weight length bust waist hipline thigh lat lng latitude longitude maker members? extfield1 ' +
  'times? timestart timeend timelong paymentday now millis millisecond sentat signedat ' +
  'size radius margin left right top bottom interval width height columns? rows? contentcolor'
const numbers = new RegExp(`(?:${endings.replaceAll(' ', '|')})$`, 'i')
const isNumber = (name: string) => beginnings.test(name) || (numbers.test(name) && !/(?:maker|pay)num$/i.test(name))
const isAmount = (name: string) => /(?:price|withtax|amount|money|fee|profit|cost|commission|balance)$/i.test(name)

/** Answers repeat their few names thousands of times. */
const meanings = new Map<string, 'amount' | 'number' | 'text'>()
function meaningOf(name: string) {
  const meaning = meanings.get(name) ?? (isAmount(name) ? 'amount' : isNumber(name) ? 'number' : 'text')
  meanings.set(name, meaning)
  return meaning
}

/**
 * What some services write in one way and others in another becomes the same, wherever it stands in an answer:
 * - Amounts, counts, kinds and states that are texts ("12.50") become numbers, known by their names; ids and codes, which
 *   may look like one, stay texts.
 * - What there is none of is left out instead of null: then the pages' defaults count. An empty `code` stays, which means
 *   success, and so does an empty `data`: a number that is asked for alone is 0 then.
 * - A word in the place of an amount is none that anybody could reckon with: NaN, which is shown as "--".
 */
export function mendAnswer(answer: unknown): void {
  if (Array.isArray(answer)) answer.forEach(mendAnswer)
  else if (isRecord(answer)) mendRecord(answer)
}

function mendRecord(record: Record<string, unknown>) {
  for (const [name, value] of Object.entries(record)) {
    if (typeof value === 'string') {
      const meaning = meaningOf(name)
      if (meaning !== 'text' && /^-?\d{1,15}(?:\.\d+)?$/.test(value)) record[name] = Number(value)
      else if (meaning === 'amount' && /^(?!true$|false$)\D+$/.test(value)) record[name] = NaN
    } else if (value === null) {
      if (name !== 'code' && name !== 'data') delete record[name]
    } else mendAnswer(value)
  }
}
