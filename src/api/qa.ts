import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getList as getRows, getRecord, postValue } from './requests'
import { consultTypes } from './codes/product'
import { withResponseFromRow, findByNewRow } from './find-outcome'
import type { ProductConsultRecord } from './product'
import type { CodeOf, Id, ItemPaging } from './types'

export interface MyConsultAnswer {
  id: Id
  /** Id of the thread to which the answer belongs. */
  merchantProductConsultHeaderId: Id
  content: string
  createTime?: string
  headPicUrl?: string
  userName?: string
  /**
   * Id of the author. Required for the member's own answers, which the app recognises by this id. Optional for all
   * others.
   */
  userId?: Id
}

/** A thread: a question about a product, its author and its answers. */
export interface MyConsultRecord {
  /** Id of the thread. */
  merchantProductConsultHeaderId: Id
  merchantProductId: Id
  /** Id of the question itself. Sent as `parentId` with each answer. */
  id: Id
  content: string
  createTime?: string
  headPicUrl?: string
  userName?: string
  /** Picture of the product. */
  picUrl?: string
  /** Name of the product. */
  chineseName?: string
  listObj?: MyConsultAnswer[]
}

/** Requests a page of threads, or a single thread by its `merchantProductConsultHeaderId`. */
interface ConsultQuery extends Partial<ItemPaging> {
  merchantProductConsultHeaderId?: Id
  merchantProductId?: Id
  headerType?: CodeOf<typeof consultTypes>
  /** 1 finds questions that the member has answered, 0 finds questions that the member hasn't answered yet. */
  userIsAnsweredFlag?: number
}

interface AnswerDraft {
  merchantProductConsultHeaderId: Id
  /** Id of the question that is answered. */
  parentId: Id
  content: string
  isAnonymity: number
  headerType: CodeOf<typeof consultTypes>
}

/** Returns a thread as all shoppers see it. */
export const getProductConsultDetail = (data: { id: Id }) =>
  getRecord<ProductConsultRecord>('/social-web/frontapi/productcommentdetail/product/consult/header/get', data)
/**
 * Returns questions that others have asked about products that the member has bought. With the id of a thread, returns
 * this thread, even if the member has started it.
 */
export const getList = (data: ConsultQuery) => getRows<MyConsultRecord>('/social-web/frontapi/myqa/question/list', data)
/** Returns the questions that the member has asked, including those that still have to be approved. */
export const getAnswerList = (data: ConsultQuery) =>
  getRows<MyConsultRecord>('/social-web/frontapi/myqa/thread/list', data)
const loadThread = async (merchantProductConsultHeaderId: Id) =>
  (await getList({ merchantProductConsultHeaderId, headerType: consultTypes.question })).data.at(0)

/**
 * Deletes the answer with this `id`, which must be the member's own. If `id` is the id of a question, deletes the
 * question if the member has asked it, or else the member's answer to it.
 */
export const infoDelete = (data: { id: Id; consultHeaderId: Id }) =>
  sendOnce({
    name: `delete answer ${data.id}`,
    send: () => minRequest.post('/social-web/frontapi/myqa/answer/delete', data),
    async find() {
      const thread = await loadThread(data.consultHeaderId)
      return !thread || ![thread, ...(thread.listObj ?? [])].some(({ id }) => sameId(id, data.id))
    },
  })
/**
 * Answers a question. Returns 0 if the answer is published. Any other value, or none, means that the answer has to be
 * approved first.
 */
export const addAnswer = (data: AnswerDraft, ownId: () => Promise<Id>) =>
  sendOnce({
    name: `answer to ${data.merchantProductConsultHeaderId}`,
    resultPage: 'MyQaList',
    content: data.content,
    send: () => postValue<number>('/social-web/frontapi/myqa/answer/add', data),
    ...withResponseFromRow(
      findByNewRow(async () => {
        const [thread, memberId] = await Promise.all([loadThread(data.merchantProductConsultHeaderId), ownId()])
        return thread?.listObj?.filter(({ userId }) => sameId(userId, memberId))
      }),
      async ({ content, createTime }) => {
        const { data: question } = await getProductConsultDetail({ id: data.merchantProductConsultHeaderId })
        const isPublished = question?.children?.some(
          (answer) => answer.content === content && answer.createTime === createTime,
        )
        return { data: isPublished ? 0 : 1 }
      },
    ),
  })
