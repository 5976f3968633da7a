const names = [
  '\\w*(?:[pP]rice|[aA]mount|[mM]oney|[fF]ee|[pP]ayment|PriceWith(?:out)?Tax)',
  '(?:face|invoice|rewards|distribution)Value',
  '(?:actualReturn|amountShare)\\w+|pmPaidByAccount|deposit|depositSwell|balanceDue|freight|wallet|commission|couponShare|referralShare',
  'type|(?:coupon|sub)Type|(?:product|freight)Num',
].join('|')
const amounts = new RegExp(`("(?:${names})"\\s*:\\s*)"(-?\\d+(?:\\.\\d+)?)"`, 'g')

/**
 * Some services write amounts and kinds as texts ("12.50"), others as numbers. In the text of an answer they all become
 * numbers; ids, which may look like one, stay texts.
 */
export const readAmounts = (json: string): string =>
  json.replace(amounts, (_, name: string, amount: string) => name + JSON.stringify(Number(amount)))
