import { consultTypes } from '@/api/codes/product'
import { day, hour, now } from '../tools/clock'
import { productAndSkuById, products } from '../goods/goods'
import { messages } from '../message/messages'
import { orders, orderStatus } from '../order/orders'
import { seededRandom, seededInteger } from '../tools/seeded-random'
import { nextId, table } from '../tools/table'

/** Question that a member asks about a product. */
export interface ProductQuestion {
  id: number
  productId: number
  memberId: number
  /** Receiver of the question. 0: the shop, 1: members who have bought the product. */
  kind: 0 | 1
  /** Key of the question's topic in the setting `PRODUCT_CONSULT_TYPE`. Only questions to the shop have a topic. */
  topic?: string
  content: string
  createdAt: number
  /** Whether the staff has yet to check the question. Only its author sees an unchecked question. */
  isHeld?: boolean
}

export interface QuestionAnswer {
  id: number
  consultId: number
  /** Id of the member who has answered. 0 means the shop. */
  memberId: number
  content: string
  createdAt: number
  isHeld?: boolean
}

const demoQuestionsToBuyers: [question: string, ...answers: string[]][] = [
  ['用了一段时间感觉怎么样？值得买吗？', '值得，已经回购第二次了', '性价比很高，家里人都说好', '质量不错，放心买'],
  ['和图片上的颜色一样吗？', '一样的，实物更好看一点', '基本没有色差'],
  ['送长辈合适吗？包装怎么样？', '包装很体面，我就是买来送爸妈的'],
  ['快递几天能到？', '江浙沪第二天就到了', '我在成都，三天'],
  ['和上次买的是同一批吗？'],
]
const demoQuestionsToShop: [question: string, answer?: string][] = [
  ['今天下单什么时候能发货？', '您好，下午4点前付款当天发出，之后的第二天一早发出~'],
  ['可以开发票吗？抬头写公司', '可以的，下单时选择电子发票并填写抬头，签收后发到您的邮箱~'],
  ['能和其他优惠券一起用吗？'],
]

export const hasBought = (memberId: number, productId: number) =>
  orders.some(
    ({ memberId: buyer, status, lines }) =>
      buyer === memberId && status === orderStatus.done && lines.some((line) => line.productId === productId),
  )

/** Returns the products with demo questions, about 30 % of all products. */
const productsWithDemoQuestions = () => products.filter(({ id }) => seededRandom('talk', id) < 0.3)
/**
 * Returns the id of a demo member as the author. Each `turn` gives another member, so that nobody answers their own
 * question.
 */
const demoAuthorIdFor = (consultId: number, turn = 0) => 10_011 + ((seededInteger(0, 5, 'asker', consultId) + turn) % 6)
const demoMemberId = 10_001

const demoQuestionsWithAnswers = () =>
  productsWithDemoQuestions().flatMap(({ id: productId }, productIndex) => {
    const isAskedByDemoMember = productIndex < 3
    const hasDemoMemberBought = hasBought(demoMemberId, productId)
    const questions = hasDemoMemberBought
      ? demoQuestionsToBuyers
      : demoQuestionsToBuyers.slice(productIndex % 4, (productIndex % 4) + 1 + (productIndex % 3))
    const questionsToShop = demoQuestionsToShop.slice(productIndex % 2, (productIndex % 2) + 1 + (productIndex % 2))
    return [
      ...questions.map((texts) => ({ texts, kind: 1 as const })),
      ...questionsToShop.map((texts) => ({ texts, kind: 0 as const })),
    ].map(({ texts: [content, ...answers], kind }, questionIndex) => {
      const id = 60_001 + productIndex * 10 + questionIndex
      const createdAt = now() - seededInteger(3, 40, 'asked', id) * day - questionIndex * hour
      const consult: ProductQuestion = {
        id,
        productId,
        memberId: isAskedByDemoMember ? demoMemberId : demoAuthorIdFor(id),
        kind,
        content,
        createdAt,
        topic: kind ? undefined : '1',
      }
      return {
        consult,
        answers: answers.flatMap((text, answerIndex): QuestionAnswer[] =>
          text
            ? [
                {
                  id: id * 10 + answerIndex,
                  consultId: id,
                  memberId: !kind
                    ? 0
                    : hasDemoMemberBought && questionIndex === 2
                      ? demoMemberId
                      : demoAuthorIdFor(id, answerIndex + 1),
                  content: text,
                  createdAt: createdAt + (answerIndex + 1) * 5 * hour,
                },
              ]
            : [],
        ),
      }
    })
  })

export const productQuestions = table<ProductQuestion>('consults', () =>
  demoQuestionsWithAnswers().map(({ consult }) => consult),
)
export const questionAnswers = table<QuestionAnswer>('consult-answers', () =>
  demoQuestionsWithAnswers().flatMap(({ answers }) => answers),
)

const latestFirst = (a: ProductQuestion, b: ProductQuestion) => b.createdAt - a.createdAt || b.id - a.id

/** Returns the questions about a product that everybody can read, newest first. */
export const publicQuestionsOf = (productId: number | undefined, kind: ProductQuestion['kind']) =>
  productQuestions
    .filter((consult) => consult.productId === productId && consult.kind === kind && !consult.isHeld)
    .toSorted(latestFirst)

export const visibleAnswersOf = ({ id }: ProductQuestion, readerId?: number) =>
  questionAnswers.filter((answer) => answer.consultId === id && (!answer.isHeld || answer.memberId === readerId))

/**
 * Returns the questions of other members about products that this member has bought, newest first. Questions that the
 * member has answered are left out.
 */
export const questionsToAnswerBy = (memberId: number) =>
  productQuestions
    .filter(
      (consult) =>
        consult.kind === consultTypes.question &&
        !consult.isHeld &&
        consult.memberId !== memberId &&
        hasBought(memberId, consult.productId) &&
        !visibleAnswersOf(consult, memberId).some((answer) => answer.memberId === memberId),
    )
    .toSorted(latestFirst)

export const questionsAnsweredBy = (memberId: number) =>
  productQuestions
    .filter((consult) => visibleAnswersOf(consult, memberId).some((answer) => answer.memberId === memberId))
    .toSorted(latestFirst)

export const questionsAskedBy = (memberId: number, kind: ProductQuestion['kind']) =>
  productQuestions.filter((consult) => consult.memberId === memberId && consult.kind === kind).toSorted(latestFirst)

const bannedWords = /加微信|加v|代购|刷单|返现|广告|傻|骗子/i

/**
 * Whether the text contains a banned word. Questions, answers, comments and reviews with such a word are shown to other
 * members only after the staff has checked them.
 */
export const containsBannedWord = (text: string) => bannedWords.test(text)

const shopAnswers: Record<string, string> = {
  2: '您好，现货当天发出，具体到达时间以物流信息为准~',
  3: '您好，支持支付宝、微信和银行卡支付，付款遇到问题可以换一种方式试试~',
  4: '您好，下单时可以选择电子发票，保修以说明书为准~',
  5: '您好，页面上的优惠下单时会自动计算，领券后更划算~',
}

/**
 * Answers a question as the shop's customer service, with a text that fits the topic, and sends the member a message.
 */
export function answerQuestionAsShop(consultId: number) {
  const { memberId, productId, topic = '' } = productQuestions.find(({ id }) => id === consultId)!
  const content = shopAnswers[topic] ?? '您好，商品信息以详情页为准，有其他问题随时问我们~'
  questionAnswers.push({ id: nextId(questionAnswers), consultId, memberId: 0, content, createdAt: now() })
  messages.push({
    memberId,
    title: '客服回复',
    content: `您咨询的“${productAndSkuById(productId)!.product.name}”有了回复，请在“我的咨询”中查看。`,
    sentAt: now(),
  })
}
