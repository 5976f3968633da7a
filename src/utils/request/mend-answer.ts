const beginnings = /^(?:is|can|has|need|allow|un|actualReturn|amountShare)[A-Z]/
const endings =
  'amount[12] accum payment tax taxsnapshot integration depositswell due ' +
  '(?:face|invoice|rewards|distribution|receive|user|growth|title)value pmpaidbyaccount freight wallet share ' +
  'discount rule salecom deliveryinfo distribution switch source types? status state style setting mode flag level ' +
  'sort index scope sex seniority category direction positi?on path like collection applied expired out groupon station ' +
  'nums? (?:^|[^c])counts? (?:order|satisfy)number quantity volume4sale sold score typeofproduct total page limit rate ' +
  'points? distance weight length bust waist hipline thigh lat lng latitude longitude maker members? extfield1 ' +
  'times? timestart timeend timelong paymentday now millis millisecond sentat signedat ' +
  'size radius margin left right top bottom interval width height columns? rows? contentcolor ' +
  '^checked ^coupon ^disable settlement refundable freeshipping selflifting joingroup light mutual butshow canbuy sendgift ' +
  'subscribe validated ^required publish ^up ^view methodid subcode err(?:or)?code sourcesystem ^predeliverydate helpers ' +
  'helping population range currentvalue place singlepic bgopen avatarshape positontwo statistical ^display'
const numbers = new RegExp(`(?:${endings.replaceAll(' ', '|')})$`, 'i')
/** Texts whose names look like numbers. `npm test` finds them by their types. */
const texts =
  /(?:(?:maker|pay|gap)num|sell(?:ing)?points?|bankdeposit|levelcount|buttonstyle|(?:business|reason|store)type|picpath)$/i

/** Answers repeat their few names thousands of times. */
function remembered(judge: (name: string) => boolean) {
  const known = new Map<string, boolean>()
  return (name: string) => {
    const answer = known.get(name) ?? judge(name)
    known.set(name, answer)
    return answer
  }
}
const isAmount = remembered(
  (name) =>
    /(?:price|pricesale|withtax|amount|money|fee|profit|cost|commission|balance|deposit)$/i.test(name) &&
    !texts.test(name),
)
const isNumber = remembered(
  (name) => isAmount(name) || ((beginnings.test(name) || numbers.test(name)) && !texts.test(name)),
)

/** Such a count is reckoned with, or "2" and "some" would make "2some". */
const isReckoned = remembered(
  (name) => isAmount(name) || (isNumber(name) && /(?:^n|N)ums?$|(?:^c|C)ounts?$|(?:^p|P)oints?$/.test(name)),
)

/**
 * What some services write in one way and others in another becomes the same, wherever it stands in an answer:
 * - Amounts, counts, kinds and states that are texts ("12.50") become numbers, known by their names; ids and codes, which
 *   may look like one, stay texts.
 * - What says that there is none is left out: null, an empty text, a record with nothing in it, an id, a code or a maker's
 *   number of 0. Then the pages' defaults count. An empty `code` stays, which means success, and so does an empty `data`: a
 *   number that is asked for alone is 0 then. An empty text among the settings of a page's block stays, too: it may mean
 *   another thing than none.
 * - A word in the place of an amount or a count is none that anybody could reckon with: NaN, which is shown as "--".
 *   The text of a list or a record is no word.
 */
export function mendAnswer<Answer>(answer: Answer, isSetting = false): Answer {
  if (Array.isArray(answer)) for (const item of answer) mendAnswer(item, isSetting)
  // Before the app is warm, a list of the fields would take longer than all the rest.
  else if (answer && typeof answer === 'object')
    for (const name in answer) mendField(answer as Record<string, unknown>, name, isSetting)
  return answer
}

const isId = remembered(
  (name) => /(?:(?:^i|I)d|(?:^m|M)akerNum)$/.test(name) || (name.endsWith('Code') && !isNumber(name)),
)
function isNone(name: string, value: unknown, isSetting: boolean) {
  if (typeof value !== 'object') return (value === '' && !isSetting) || (isId(name) && (value === 0 || value === '0'))
  if (Array.isArray(value)) return false
  for (const _ in value) return false
  return true
}

function mendField(record: Record<string, unknown>, name: string, isSetting: boolean) {
  const value = record[name]
  if (typeof value === 'string') {
    if (/^-?\d{1,15}(?:\.\d+)?$/.test(value)) {
      if (isNumber(name)) record[name] = Number(value)
    } else if (isReckoned(name) && /^(?!true$|false$|[[{])\D+$/.test(value)) record[name] = NaN
  } else mendAnswer(value, isSetting || name === 'templateVariable')
  if (name !== 'code' && name !== 'data' && isNone(name, record[name], isSetting)) delete record[name]
}
