// Corrects the responses of the services, which write the same things in different ways. One service sends a price as
// the number 12.5, another one as the text "12.50". The names of the fields tell which of them contain numbers.

const beginnings = /^(?:is|can|has|need|allow|un|actualReturn|amountShare)[A-Z]/
/** Endings of names whose fields contain numbers, sorted by their meaning. `^` marks a whole name. */
const endings = [
  // Amounts in whose place no service sends a word, such as taxes. The others, such as prices, are in `isAmount`.
  'accum amount[12] ^coupon depositswell discount due extfield1 freight payment pmpaidbyaccount salecom share tax',
  'taxsnapshot wallet (?:distribution|face|invoice|rewards)value',
  // Quantities of goods, people, points or stars.
  '(?:^|[^c])counts? helpers helping integration limit maker members? nums? (?:order|satisfy)number points? population',
  'quantity rate score sold total volume4sale (?:current|growth|receive|user)value',
  // Codes of kinds, levels and states.
  'category distribution err(?:or)?code flag level methodid mode rule scope seniority sex source sourcesystem',
  'state status subcode typeofproduct types?',
  // Fields for yes or no.
  'applied butshow canbuy ^checked collection ^disable ^display expired freeshipping groupon joingroup light like mutual',
  'out publish refundable ^required selflifting sendgift settlement station subscribe switch ^up validated ^view',
  // Times and durations.
  'millis millisecond now paymentday ^predeliverydate timeend timelong times? timestart',
  // Positions on a map or in a list.
  'distance index lat latitude lng longitude page place positi?on range sort',
  // Sizes of bodies and pictures.
  'bust height hipline length size thigh waist weight width',
  // Settings of the blocks on retailer-made pages.
  'avatarshape bgopen bottom columns? contentcolor direction interval left margin path positontwo radius right rows?',
  'setting singlepic statistical style titlevalue top',
].join(' ')
const numbers = new RegExp(`(?:${endings.replaceAll(' ', '|')})$`, 'i')
/**
 * Names that look like those of numbers, although their fields contain texts. `npm test` finds such names by their
 * types.
 */
const texts =
  /(?:(?:maker|pay|gap)num|sell(?:ing)?points?|bankdeposit|levelcount|buttonstyle|(?:business|reason|store)type|picpath)$/i

/** Remembers the result for each name, since a response repeats a few names thousands of times. */
function cachePerName(test: (name: string) => boolean) {
  const results = new Map<string, boolean>()
  return (name: string) => {
    const result = results.get(name) ?? test(name)
    results.set(name, result)
    return result
  }
}
const isAmount = cachePerName(
  (name) =>
    /(?:price|pricesale|withtax|amount|money|fee|profit|cost|commission|balance|deposit)$/i.test(name) &&
    !texts.test(name),
)
const isNumber = cachePerName(
  (name) => isAmount(name) || ((beginnings.test(name) || numbers.test(name)) && !texts.test(name)),
)

/**
 * Whether the app calculates with this field. A word in it then has to become `NaN`, or else 2 + "some" would be
 * "2some". Names in capitals are codes of choices with their texts, such as `PRICE` with "价格有点贵".
 */
const isUsedInCalculations = cachePerName(
  (name) =>
    /[a-z]/.test(name) &&
    (isAmount(name) || (isNumber(name) && /(?:^n|N)ums?$|(?:^c|C)ounts?$|(?:^p|P)oints?$/.test(name))),
)

/**
 * Makes a response uniform, since the services write the same things in different ways:
 * - Amounts, counts, kinds, states, times and fields for yes or no become numbers if they are texts, such as "12.50". A
 *   kind such as "01" stays a text.
 * - A word in place of an amount or a count becomes `NaN`, which is shown as "--".
 * - Fields that mean "none" are removed, so that the pages' default values apply. These are null, empty texts, empty
 *   records, and 0 as an id, a code or a maker's number.
 * - Addresses without a protocol ("//host/…") get https.
 *
 * An empty `code` or `data` stays, and so do empty texts in the settings of a page's block, since they have a meaning.
 */
export function normalizeResponse<Answer>(response: Answer, isSetting = false): Answer {
  // On an iPhone, an address without a protocol would get that of the app's own page, which isn't a web protocol.
  if (typeof response === 'string') return response.replace(/^\/\/(?=[\w-]+\.)/, 'https://') as Answer
  if (Array.isArray(response))
    for (const index of response.keys()) response[index] = normalizeResponse(response[index], isSetting)
  // `for … in` is much faster than `Object.keys` while the app is starting.
  else if (response && typeof response === 'object')
    for (const name in response) normalizeField(response as Record<string, unknown>, name, isSetting)
  return response
}

/**
 * Names of codes for which 0 is a real value: the code of a variant's option, such as a colour or a size, and the code
 * of a sort order.
 */
const choices = new Set(['attValueVCode', 'sortTypeCode'])
const isId = cachePerName(
  (name) =>
    /(?:(?:^i|I)d|(?:^m|M)akerNum)$/.test(name) || (name.endsWith('Code') && !isNumber(name) && !choices.has(name)),
)
function meansNoValue(name: string, value: unknown, isSetting: boolean) {
  if (typeof value !== 'object') return (value === '' && !isSetting) || (isId(name) && (value === 0 || value === '0'))
  if (Array.isArray(value)) return false
  for (const _ in value) return false
  return true
}

function normalizeField(record: Record<string, unknown>, name: string, isSetting: boolean) {
  const value = record[name]
  if (typeof value === 'string') {
    if (/^-?\d{1,15}(?:\.\d+)?$/.test(value)) {
      if (isNumber(name) && (isUsedInCalculations(name) || !/^0\d/.test(value))) record[name] = Number(value)
    } else
      record[name] =
        isUsedInCalculations(name) && /^(?!true$|false$|[[{])\D+$/.test(value) ? NaN : normalizeResponse(value)
  } else normalizeResponse(value, isSetting || name === 'templateVariable')
  if (name !== 'code' && name !== 'data' && meansNoValue(name, record[name], isSetting)) delete record[name]
}
