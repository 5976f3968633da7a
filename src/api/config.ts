import type { RequestOptions } from '@/utils/request/min-request'
import { getRecord, getValue, postRecord } from './ask'
import type { Id } from './types'

/** Texts by code, in display order. */
export type CodeTexts = Record<string, string>

/** One configured value; often JSON text. */
export const page = (data: { key: string; pool?: string }, options: RequestOptions = {}) =>
  getValue<string>('/membra-web/public/page/getStringValue', data, options)
/** The texts of one category. */
export const config = (data: { category: string; pool?: string; parentCode?: Id }) =>
  getRecord<CodeTexts>('/membra-web/public/config/list', data)
/** The texts of several categories, by category. */
export const configListMulti = (data: { categorys: string[]; pool?: string; platformId?: number }) =>
  postRecord<Record<string, CodeTexts>>('/membra-web/public/config/listMulti', data)
