import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getList as getRows, getRecord, postValue } from './ask'
import { answeredAs, byNewRow } from './has-arrived'
import type { ProductConsultRecord } from './product'
import type { Id, ItemPaging } from './types'

export interface MyConsultAnswer {
  id: Id
  merchantProductConsultHeaderId: Id
  content?: string
  createTime?: string
  headPicUrl?: string
  userName?: string
  userId?: Id
}

/** A question to buyers, or a consultation with the merchant, with its answers. */
export interface MyConsultRecord {
  merchantProductConsultHeaderId: Id
  merchantProductId: Id
  id: Id
  content?: string
  createTime?: string
  headPicUrl?: string
  userName?: string
  picUrl?: string
  chineseName?: string
  listObj?: MyConsultAnswer[]
}

/** Either a page of threads, or one thread by its header. */
interface ConsultQuery extends Partial<ItemPaging> {
  merchantProductConsultHeaderId?: Id
  merchantProductId?: Id
  /** 0 consultations, 1 questions. */
  headerType?: number
  userIsAnsweredFlag?: number
}

interface AnswerDraft {
  merchantProductConsultHeaderId: Id
  /** The question's row. */
  parentId: Id
  content: string
  isAnonymity: number
  headerType: number
}

/** A thread as everybody sees it. */
export const getProductConsultDetail = (data: { id: Id }) =>
  getRecord<ProductConsultRecord>('/social-web/frontapi/productcommentdetail/product/consult/header/get', data)
/** Questions that others ask the member. */
export const getList = (data: ConsultQuery) => getRows<MyConsultRecord>('/social-web/frontapi/myqa/question/list', data)
/** The member's own threads. */
export const getAnswerList = (data: ConsultQuery) =>
  getRows<MyConsultRecord>('/social-web/frontapi/myqa/thread/list', data)
const threadOf = async (merchantProductConsultHeaderId: Id) =>
  (await getList({ merchantProductConsultHeaderId, headerType: 1 })).data.at(0)

/** Deletes an answer, or with its own `id` a question. */
export const infoDelete = (data: { id: Id; consultHeaderId: Id }) =>
  sendOnce({
    name: `delete answer ${data.id}`,
    send: () => minRequest.post('/social-web/frontapi/myqa/answer/delete', data),
    async find() {
      const thread = await threadOf(data.consultHeaderId)
      return !thread || ![thread, ...(thread.listObj ?? [])].some(({ id }) => sameId(id, data.id))
    },
  })
/** Answers 0 when published; anything else is held for review. */
export const addAnswer = (data: AnswerDraft, ownId: () => Promise<Id>) =>
  sendOnce({
    name: `answer to ${data.merchantProductConsultHeaderId}`,
    place: 'MyQaList',
    content: data.content,
    send: () => postValue<number>('/social-web/frontapi/myqa/answer/add', data),
    ...answeredAs(
      byNewRow(async () => {
        const [thread, own] = await Promise.all([threadOf(data.merchantProductConsultHeaderId), ownId()])
        return thread?.listObj?.filter(({ userId }) => sameId(userId, own))
      }),
      async ({ content, createTime }) => {
        const { data: asked } = await getProductConsultDetail({ id: data.merchantProductConsultHeaderId })
        const isPublished = asked?.children?.some(
          (answer) => answer.content === content && answer.createTime === createTime,
        )
        return { data: isPublished ? 0 : 1 }
      },
    ),
  })
