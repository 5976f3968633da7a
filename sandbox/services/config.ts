/*
 * Answers requests for settings from two tables: `settingTexts` for single texts and
 * `settingLists` for lists of codes and names. Several paths share one handler. An unknown key or
 * category gives an empty value, not a refusal.
 */
import { incomeParentCodes } from '@/api/codes/earning'
import type { ConfigEntry } from '@/api/income'
import { defineAlternatives, defineServices, type Call } from '../service'
import { settingLists, settingTexts } from '../world'

const requestedSettingText = ({ query }: Call) => settingTexts[query.key] ?? ''

/**
 * Codes of the groups to which a list belongs. The app looks for entries by their group, so all entries of the list are
 * sent once for each group.
 */
const parentCodes: Record<string, string[]> = { PROCESS_TYPE: Object.values(incomeParentCodes) }

/**
 * A category without parent codes goes through `[undefined]`, so its entries are sent once. With 2
 * parent codes, a list of 3 entries would give 6.
 */
const settingEntriesOf = (category: string): ConfigEntry[] =>
  (parentCodes[category] ?? [undefined]).flatMap((parentCode) =>
    Object.entries(settingLists[category] ?? {}).map(([code, name]) => ({ code, name, parentCode })),
  )

/**
 * Wrapping and flattening accepts both a single category and an array.
 */
const requestedSettingLists = ({ body }: Call) =>
  Object.fromEntries([body.categorys].flat().map((category) => [category, settingLists[category] ?? {}]))

export default defineServices({
  'GET /membra-web/public/page/getStringValue': requestedSettingText,
  'GET /api/membra-web/public/page/getStringValue': requestedSettingText,
  'GET /live-web/public/page/getStringValue': requestedSettingText,
  'GET /membra-web/public/config/list': ({ query }) => settingLists[query.category] ?? {},
  'POST /membra-web/public/config/listMulti': requestedSettingLists,
  'POST /live-web/public/config/listMulti': requestedSettingLists,
  'POST /membra-web/public/config/listMultiCode': ({ body }) =>
    Object.fromEntries([body.categories].flat().map((category) => [category, settingEntriesOf(category)])),
})

/**
 * Codes are paired with reasons by position, so there must be at least as many codes as reasons: a
 * seventh reason would get the key 'undefined'.
 */
const cancelReasonCodes = ['CHANGED_MIND', 'ADDRESS', 'GOODS', 'COUPON', 'PRICE', 'OTHER']

export const alternatives = defineAlternatives({
  'POST /membra-web/public/config/listMulti'({ data }) {
    const reasons = Object.values(data.ORDER_CANCEL_REASON_NEW ?? {})
    // Without this check, an absent list would be added as an empty one.
    if (reasons.length)
      data.ORDER_CANCEL_REASON_NEW = Object.fromEntries(reasons.map((text, index) => [cancelReasonCodes[index], text]))
    for (const category in data) if (category.startsWith('RETURN_REASON_')) data[category] = {}
  },
  'POST /live-web/public/config/listMulti': ({ data }) => void delete data.LIVE_REPORT_TYPE,
})
