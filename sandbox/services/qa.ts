import type { MyConsultRecord } from '@/api/qa'
import { needsLogin, defineAlternatives, paged, refuse, services, type MemberCall } from '../service'
import {
  answeredBy,
  answersOf,
  askedBy,
  consultAnswers,
  consults,
  dropRows,
  goodsOf,
  hasBought,
  invitationsOf,
  needsCheck,
  nextId,
  now,
  timeText,
  type Consult,
  type ConsultAnswer,
  type Member,
} from '../world'
import { checkLength, personOf } from './product/consult'

/**
 * Returns a question with its replies, as this member sees them. The member's own replies come first. All others have a
 * `userId` of 0.
 */
function threadRow(consult: Consult, { id: reader }: Member): MyConsultRecord {
  const { id, productId, memberId, content, createdAt } = consult
  const { product } = goodsOf(productId)!
  const asker = personOf(memberId, consult)
  const answers = answersOf(consult, reader)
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
        const { picture, name } = personOf(answer.memberId, consult)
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

/** Returns the question that the request names by its id. Without an id, returns a page of `mine`. */
function threads({ query, member }: MemberCall, mine: Consult[]) {
  const wanted = Number(query.merchantProductConsultHeaderId)
  const found = wanted
    ? consults.filter(({ id, isHeld, memberId }) => id === wanted && (!isHeld || memberId === member.id))
    : mine
  return paged(
    found.map((consult) => threadRow(consult, member)),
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

export default services({
  'GET /social-web/frontapi/myqa/question/list': needsLogin((call) =>
    threads(call, Number(call.query.userIsAnsweredFlag) ? answeredBy(call.member.id) : invitationsOf(call.member.id)),
  ),
  'GET /social-web/frontapi/myqa/thread/list': needsLogin((call) =>
    threads(call, askedBy(call.member.id, Number(call.query.headerType) ? 1 : 0)),
  ),

  // Saves a reply. Returns 1 if it is held back until the staff has read it, and 0 if it is published at once.
  'POST /social-web/frontapi/myqa/answer/add': needsLogin(({ body, member }) => {
    const consult = consults.find(({ id }) => id === Number(body.merchantProductConsultHeaderId))
    if (!consult || consult.isHeld || !consult.kind) throw refuse('该提问不存在或已删除')
    if (consult.memberId === member.id || !hasBought(member.id, consult.productId))
      throw refuse('购买过该商品的用户才能回答哦')
    const content = checkLength(body.content)
    const isHeld = needsCheck(content)
    consultAnswers.push({
      id: nextId(consultAnswers),
      consultId: consult.id,
      memberId: member.id,
      content,
      createdAt: now(),
      isHeld,
    })
    return isHeld ? 1 : 0
  }),
  /**
   * Deletes a reply of the member, if `id` is the reply's own id. If `id` and `consultHeaderId` are both the id of a
   * question, the member's own question is deleted with all its replies. For another member's question, only this
   * member's replies to it are deleted.
   */
  'POST /social-web/frontapi/myqa/answer/delete': needsLogin(({ body, member }) => {
    const [id, consultId] = [Number(body.id), Number(body.consultHeaderId)]
    const isOwn = (row: { id: number; memberId: number }) => row.id === id && row.memberId === member.id
    const isOwnAnswer = (row: ConsultAnswer) =>
      row.memberId === member.id && (id === consultId ? row.consultId : row.id) === id
    if (id === consultId && consults.some(isOwn)) {
      dropRows(consults, isOwn)
      dropRows(consultAnswers, (answer) => answer.consultId === id)
    } else if (consultAnswers.some(isOwnAnswer)) dropRows(consultAnswers, isOwnAnswer)
    else throw refuse('只能删除自己发布的内容')
  }),
})
