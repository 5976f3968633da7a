const beginnings = /^(?:is|can|has|need|allow|un|actualReturn|amountShare)[A-Z]/
/** Sorted by what they tell. After `^` stands a whole name. */
const endings = [
  // parts of an amount; `isAmount` knows those in whose place a word may stand
  'accum amount[12] ^coupon depositswell discount due extfield1 freight payment pmpaidbyaccount salecom share tax',
  'taxsnapshot wallet (?:distribution|face|invoice|rewards)value',
  // how many or how much: goods, people, points, stars
  '(?:^|[^c])counts? helpers helping integration limit maker members? nums? (?:order|satisfy)number points? population',
  'quantity rate score sold total volume4sale (?:current|growth|receive|user)value',
  // which kind, and how far it has come
  'category distribution err(?:or)?code flag level methodid mode rule scope seniority sex source sourcesystem',
  'state status subcode typeofproduct types?',
  // yes or no
  'applied butshow canbuy ^checked collection ^disable ^display expired freeshipping groupon joingroup light like mutual',
  'out publish refundable ^required selflifting sendgift settlement station subscribe switch ^up validated ^view',
  // when, and for how long
  'millis millisecond now paymentday ^predeliverydate timeend timelong times? timestart',
  // where: on the map, in a list
  'distance index lat latitude lng longitude page place positi?on range sort',
  // sizes of bodies and pictures
  'bust height hipline length size thigh waist weight width',
  // settings of a page's blocks
  'avatarshape bgopen bottom columns? contentcolor direction interval left margin path positontwo radius right rows?',
  'setting singlepic statistical style titlevalue top',
].join(' ')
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

/**
 * Such a count is reckoned with, or "2" and "some" would make "2some". In capitals alone stands a choice's code, whose text
 * is read: { PRICE: "价格有点贵" }.
 */
const isReckoned = remembered(
  (name) =>
    /[a-z]/.test(name) &&
    (isAmount(name) || (isNumber(name) && /(?:^n|N)ums?$|(?:^c|C)ounts?$|(?:^p|P)oints?$/.test(name))),
)

/**
 * What some services write in one way and others in another becomes the same, wherever it stands in an answer:
 * - Amounts, counts, kinds and states that are texts ("12.50") become numbers, known by their names; ids and codes, which
 *   may look like one, stay texts, and so does a kind like "01".
 * - What says that there is none is left out: null, an empty text, a record with nothing in it, and a 0 that names a record:
 *   an id, a code or a maker's number. Then the pages' defaults count. An empty `code` stays, which means success, and so
 *   does an empty `data`: a number that is asked for alone is 0 then. An empty text among the settings of a page's block
 *   stays, too: it may mean another thing than none.
 * - An address without its protocol ("//host/…") gets it.
 * - A word in the place of an amount or a count is none that anybody could reckon with: NaN, which is shown as "--".
 *   The text of a list or a record is no word.
 */
export function mendAnswer<Answer>(answer: Answer, isSetting = false): Answer {
  // The page's own protocol, which such an address asks for, isn't the web's on a phone.
  if (typeof answer === 'string') return answer.replace(/^\/\/(?=[\w-]+\.)/, 'https://') as Answer
  if (Array.isArray(answer)) for (const at of answer.keys()) answer[at] = mendAnswer(answer[at], isSetting)
  // Before the app is warm, a list of the fields would take longer than all the rest.
  else if (answer && typeof answer === 'object')
    for (const name in answer) mendField(answer as Record<string, unknown>, name, isSetting)
  return answer
}

/** A colour or the order of a list may have the code 0. */
const choices = new Set(['attValueVCode', 'sortTypeCode'])
const isId = remembered(
  (name) =>
    /(?:(?:^i|I)d|(?:^m|M)akerNum)$/.test(name) || (name.endsWith('Code') && !isNumber(name) && !choices.has(name)),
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
      if (isNumber(name) && (isReckoned(name) || !/^0\d/.test(value))) record[name] = Number(value)
    } else record[name] = isReckoned(name) && /^(?!true$|false$|[[{])\D+$/.test(value) ? NaN : mendAnswer(value)
  } else mendAnswer(value, isSetting || name === 'templateVariable')
  if (name !== 'code' && name !== 'data' && isNone(name, record[name], isSetting)) delete record[name]
}
