const beginnings = /^(?:is|can|has|need|allow|un|actualReturn|amountShare)[A-Z]/
const endings =
  'price pricesale amount[12]? accum money fee payment profit tax taxsnapshot integration cost deposit depositswell due ' +
  '(?:face|invoice|rewards|distribution|receive|user|growth|title)value pmpaidbyaccount freight wallet commission share ' +
  'discount balance rule salecom deliveryinfo distribution switch source types? status state style setting mode flag level ' +
  'sort index scope sex seniority category direction positi?on path like collection applied expired out groupon station ' +
  'nums? (?:^|[^c])counts? (?:order|satisfy)number quantity volume4sale sold score typeofproduct total page limit rate ' +
  'points? distance weight length bust waist hipline thigh lat lng latitude longitude maker members? extfield1 ' +
  'times? timestart timeend timelong paymentday now millis millisecond sentat signedat ' +
  'size radius margin left right top bottom interval width height columns? rows? contentcolor'
const numbers = new RegExp(`(?:${endings.replaceAll(' ', '|')})$`, 'i')
const isNumber = (name: string) => beginnings.test(name) || (numbers.test(name) && !/(?:maker|pay)num$/i.test(name))

/**
 * Some services write amounts, counts, kinds and states as texts ("12.50"), others as numbers. In the text of an answer
 * they all become numbers, known by their names; ids and codes, which may look like one, stay texts.
 */
export const readNumbers = (json: string): string =>
  json.replace(/"(\w+)"\s*:\s*"(-?\d{1,15}(?:\.\d+)?)"/g, (pair, name: string, digits: string) =>
    isNumber(name) ? `"${name}":${Number(digits)}` : pair,
  )
