import type { MyConsultRecord } from '@/api/qa'
import { needsLogin, defineAlternatives, pageResponse, refuse, defineServices, type MemberCall } from '../service'
import {
  questionsAnsweredBy,
  visibleAnswersOf,
  questionsAskedBy,
  questionAnswers,
  productQuestions,
  dropRows,
  productAndSkuById,
  hasBought,
  questionsToAnswerBy,
  containsBannedWord,
  nextId,
  now,
  timeText,
  type ProductQuestion,
  type QuestionAnswer,
  type Member,
} from '../world'
import { validConsultText, consultAuthorOf } from './product/consult'

/**
 * Returns a question with its replies, as this member sees them. The member's own replies come first. Replies of other
 * members have a `userId` of 0.
 */
function questionRow(question: ProductQuestion, { id: reader }: Member): MyConsultRecord {
  const { id, productId, memberId, content, createdAt } = question
  const { product } = productAndSkuById(productId)!
  const asker = consultAuthorOf(memberId, question)
  const answers = visibleAnswersOf(question, reader)
  return {
    id,
    merchantProductConsultHeaderId: id,
    merchantProductId: productId,
    content,
    createTime: timeText(createdAt),
    headPicUrl: asker.picture,
    userName: asker.name,
    picUrl: product.pictures[0],
    chineseName: product.name,
    listObj: answers
      .toSorted((a, b) => Number(b.memberId === reader) - Number(a.memberId === reader))
      .map((answer) => {
        const { picture, name } = consultAuthorOf(answer.memberId, question)
        return {
          id: answer.id,
          merchantProductConsultHeaderId: id,
          content: answer.content,
          createTime: timeText(answer.createdAt),
          headPicUrl: picture,
          userName: name,
          userId: answer.memberId === reader ? reader : 0,
        }
      }),
  }
}

/** Returns the question that the request names by its id. Without an id, returns a page of `defaultQuestions`. */
function requestedQuestions({ query, member }: MemberCall, defaultQuestions: ProductQuestion[]) {
  const wanted = Number(query.merchantProductConsultHeaderId)
  const found = wanted
    ? productQuestions.filter(({ id, isHeld, memberId }) => id === wanted && (!isHeld || memberId === member.id))
    : defaultQuestions
  return pageResponse(
    found.map((question) => questionRow(question, member)),
    query,
  )
}

export const alternatives = defineAlternatives({
  'GET /social-web/frontapi/myqa/question/list'({ data }, { query }) {
    if (query.merchantProductConsultHeaderId) return
    for (const { listObj } of data as MyConsultRecord[])
      if (listObj!.length > 1) listObj!.reverse()
      else for (const answer of listObj!) delete answer.userId
  },
  'POST /social-web/frontapi/myqa/answer/add': (response) => void (response.data &&= null),
})

export default defineServices({
  'GET /social-web/frontapi/myqa/question/list': needsLogin((call) =>
    requestedQuestions(
      call,
      Number(call.query.userIsAnsweredFlag) ? questionsAnsweredBy(call.member.id) : questionsToAnswerBy(call.member.id),
    ),
  ),
  'GET /social-web/frontapi/myqa/thread/list': needsLogin((call) =>
    requestedQuestions(call, questionsAskedBy(call.member.id, Number(call.query.headerType) ? 1 : 0)),
  ),

  // Saves a reply. Returns 1 if it is held back until the staff has read it, and 0 if it is published at once.
  'POST /social-web/frontapi/myqa/answer/add': needsLogin(({ body, member }) => {
    const question = productQuestions.find(({ id }) => id === Number(body.merchantProductConsultHeaderId))
    if (!question || question.isHeld || !question.kind) throw refuse('该提问不存在或已删除')
    if (question.memberId === member.id || !hasBought(member.id, question.productId))
      throw refuse('购买过该商品的用户才能回答哦')
    const content = validConsultText(body.content)
    const isHeld = containsBannedWord(content)
    questionAnswers.push({
      id: nextId(questionAnswers),
      consultId: question.id,
      memberId: member.id,
      content,
      createdAt: now(),
      isHeld,
    })
    return isHeld ? 1 : 0
  }),
  /**
   * Deletes what a member has written about a question:
   * - With the `id` of the member's own reply: this reply.
   * - With the id of the member's own question in `id` and `consultHeaderId`: the question with all its replies.
   * - With the id of another member's question in both: the member's replies to it.
   */
  'POST /social-web/frontapi/myqa/answer/delete': needsLogin(({ body, member }) => {
    const [id, consultId] = [Number(body.id), Number(body.consultHeaderId)]
    const isOwnQuestion = (row: { id: number; memberId: number }) => row.id === id && row.memberId === member.id
    const isAnswerToDelete = (row: QuestionAnswer) =>
      row.memberId === member.id && (id === consultId ? row.consultId : row.id) === id
    if (id === consultId && productQuestions.some(isOwnQuestion)) {
      dropRows(productQuestions, isOwnQuestion)
      dropRows(questionAnswers, (answer) => answer.consultId === id)
    } else if (questionAnswers.some(isAnswerToDelete)) dropRows(questionAnswers, isAnswerToDelete)
    else throw refuse('只能删除自己发布的内容')
  }),
})
