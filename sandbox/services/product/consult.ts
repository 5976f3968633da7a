/*
 * Serves the questions about products, with their answers, and takes new ones. Rows in
 * `productQuestions` become response rows through `consultWithAnswersRow`, which resolves the
 * author of the question and of each answer. A new question passes the length check and then the
 * check for banned words, which decides whether it is held. The alternatives change the creation
 * time in responses to another format.
 */
import type { ConsultPermissions, ProductConsultRecord } from '@/api/product'
import { parseServerTime } from '@/utils/server-time'
import { needsLogin, defineAlternatives, pageResponse, refuse, defineServices } from '../../service'
import {
  visibleAnswersOf,
  productQuestions,
  publicQuestionsOf,
  productAndSkuById,
  maskName,
  memberById,
  containsBannedWord,
  nextId,
  now,
  productById,
  storeById,
  timeText,
  type ProductQuestion,
} from '../../world'

/**
 * An author who isn't found among the members is shown as the customer service of the product's
 * store. The store is looked up in either case, so the question's product must exist.
 */
export function consultAuthorOf(memberId: number, { productId }: ProductQuestion) {
  const member = memberById(memberId)
  const store = storeById(productAndSkuById(productId)!.product.storeId)!
  return member
    ? { picture: member.headPicUrl, name: maskName(member.nickname) }
    : { picture: store.logo, name: `${store.name}客服` }
}

export function consultWithAnswersRow(consult: ProductQuestion): ProductConsultRecord {
  const { id, memberId, content, createdAt } = consult
  const { picture, name } = consultAuthorOf(memberId, consult)
  return {
    id,
    content,
    createTime: timeText(createdAt),
    userPic: picture,
    username: name,
    children: visibleAnswersOf(consult).map((answer) => {
      // Answers get the same `consult` as the question, since it leads to the store whose name and
      // logo staff answers carry.
      const { picture, name } = consultAuthorOf(answer.memberId, consult)
      return { content: answer.content, createTime: timeText(answer.createdAt), userPic: picture, username: name }
    }),
  }
}

/** Refuses texts of fewer than 4 or more than 50 characters. Spaces count, too. */
export function validConsultText(content: unknown) {
  // Missing content becomes an empty text and is refused for its length, instead of being saved as
  // "undefined".
  const text = String(content ?? '')
  if (text.length < 4 || text.length > 50) throw refuse('输入字数限制4-50字哦')
  return text
}

/**
 * Changes the row in place and leaves the times of its answers as they are. A missing row is
 * accepted because the detail route returns null for a question that can't be shown.
 */
export const convertCreateTimeToMs = (row?: Pick<ProductConsultRecord, 'createTime'> | null) => {
  if (row) Object.assign(row, { createTime: parseServerTime(row.createTime) })
}
export const alternatives = defineAlternatives({
  'GET /social-web/frontapi/productcommentlist/product/consult/header/list': ({ data }) =>
    data.forEach(convertCreateTimeToMs),
  'GET /social-web/frontapi/productcommentdetail/product/consult/header/get': ({ data }) => convertCreateTimeToMs(data),
})

export default defineServices({
  'GET /social-web/frontapi/product/consult/permissions/get': (): ConsultPermissions => ({
    qaConfigVO: { view: 1, publish: 1 },
    consultConfigVO: { publish: 1 },
  }),
  'GET /social-web/frontapi/productcommentlist/product/consult/header/list': ({ query }) =>
    pageResponse(
      publicQuestionsOf(productById(query.merchantProductId)?.id, Number(query.headerType) ? 1 : 0).map(
        consultWithAnswersRow,
      ),
      query,
    ),
  'GET /social-web/frontapi/productcommentdetail/product/consult/header/get': ({ query, member }) => {
    const consult = productQuestions.find(({ id }) => id === Number(query.id))
    // A held question is visible to its author alone. Others get null, the same as for an unknown
    // id.
    return consult && (!consult.isHeld || consult.memberId === member?.id) ? consultWithAnswersRow(consult) : null
  },

  // Saves a question. Returns 2 if it is held back until the staff has read it, and 1 if it is published at once.
  'POST /social-web/frontapi/productconsultpublish/product/consult/header/add': needsLogin(({ body, member }) => {
    // The id may be that of a variant, but the question is saved under the product's id, so it
    // belongs to all its variants.
    const product = productAndSkuById(body.merchantProductId)?.product
    if (!product) throw refuse('商品不存在或已下架')
    const content = validConsultText(body.content)
    const kind = Number(body.headerType) ? 1 : 0
    const isHeld = containsBannedWord(content)
    // The row is added after the checks that can refuse, so a refused question leaves nothing
    // behind.
    productQuestions.push({
      id: nextId(productQuestions),
      productId: product.id,
      memberId: member.id,
      kind,
      topic: kind ? undefined : String(body.type ?? ''),
      content,
      createdAt: now(),
      isHeld,
    })
    return isHeld ? 2 : 1
  }),
})
