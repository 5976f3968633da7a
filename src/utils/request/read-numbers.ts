const flags = /^(?:is|can|has|need|allow|actualReturn|amountShare)[A-Z]/
const endings =
  'price amount[12]? accum money fee payment profit tax (?:face|invoice|rewards|distribution|receive|user|growth|title)value integration ' +
  'pmpaidbyaccount deposit depositswell due freight wallet commission share discount balance rule salecom deliveryinfo switch ' +
  'types? status state style setting mode flag level sort index scope sex seniority category direction position path ' +
  'nums? counts? (?:order|satisfy)number quantity volume4sale typeofproduct total page limit rate points? distance lat lng ' +
  'expired times? timelong millisecond sentat signedat groupon station maker member ' +
  'size radius margin left right top bottom interval width height columns? rows? contentcolor'
const numbers = new RegExp(`(?:${endings.replaceAll(' ', '|')})$`, 'i')
const isNumber = (name: string) => flags.test(name) || (numbers.test(name) && !/(?:maker|pay)num$/i.test(name))

/**
 * Some services write amounts, counts, kinds and states as texts ("12.50"), others as numbers. In the text of an answer
 * they all become numbers, known by their names; ids and codes, which may look like one, stay texts.
 */
export const readNumbers = (json: string): string =>
  json.replace(/"(\w+)"\s*:\s*"(-?\d{1,15}(?:\.\d+)?)"/g, (pair, name: string, digits: string) =>
    isNumber(name) ? `"${name}":${Number(digits)}` : pair,
  )
