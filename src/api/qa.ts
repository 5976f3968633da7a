import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getList as getRows, getRecord, postValue } from './ask'
import { consultTypes } from './codes/product'
import { answeredAs, byNewRow } from './has-arrived'
import type { ProductConsultRecord } from './product'
import type { CodeOf, Id, ItemPaging } from './types'

export interface MyConsultAnswer {
  id: Id
  /** Of its thread. */
  merchantProductConsultHeaderId: Id
  content: string
  createTime?: string
  headPicUrl?: string
  userName?: string
  /** The member's own answer is known by it; of others it needn't be told. */
  userId?: Id
}

/** A thread: what was asked, by whom, and the answers. */
export interface MyConsultRecord {
  /** The thread's. */
  merchantProductConsultHeaderId: Id
  merchantProductId: Id
  /** The question's own, to which answers name it as their `parentId`. */
  id: Id
  content: string
  createTime?: string
  headPicUrl?: string
  userName?: string
  /** The product's picture and name. */
  picUrl?: string
  chineseName?: string
  listObj?: MyConsultAnswer[]
}

/** Either a page of threads, or one thread by its header. */
interface ConsultQuery extends Partial<ItemPaging> {
  merchantProductConsultHeaderId?: Id
  merchantProductId?: Id
  headerType?: CodeOf<typeof consultTypes>
  /** 1: what the member has answered; 0: what waits for their answer. */
  userIsAnsweredFlag?: number
}

interface AnswerDraft {
  merchantProductConsultHeaderId: Id
  /** The question's row. */
  parentId: Id
  content: string
  isAnonymity: number
  headerType: CodeOf<typeof consultTypes>
}

/** A thread as everybody sees it. */
export const getProductConsultDetail = (data: { id: Id }) =>
  getRecord<ProductConsultRecord>('/social-web/frontapi/productcommentdetail/product/consult/header/get', data)
/** What others ask about goods that the member has bought; by its header any thread, the member's own, too. */
export const getList = (data: ConsultQuery) => getRows<MyConsultRecord>('/social-web/frontapi/myqa/question/list', data)
/** What the member has asked, also what is held for review. */
export const getAnswerList = (data: ConsultQuery) =>
  getRows<MyConsultRecord>('/social-web/frontapi/myqa/thread/list', data)
const threadOf = async (merchantProductConsultHeaderId: Id) =>
  (await getList({ merchantProductConsultHeaderId, headerType: consultTypes.question })).data.at(0)

/**
 * Deletes an answer of the member's. With the question's `id`, it deletes the question if it is their own, or else their
 * answer to it.
 */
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
