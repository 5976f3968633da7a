/*
 * Shows product questions that need the staff and answers that are held back. Both tables share
 * `questionCellsOf` for the cells and `publishOrDeleteActions` for held entries. The buttons work
 * on the same objects and lists that the rows are read from.
 */
import {
  answerQuestionAsShop,
  visibleAnswersOf,
  questionAnswers,
  productQuestions as allConsults,
  dropRows,
  productAndSkuById,
  type ProductQuestion,
  type QuestionAnswer,
} from '../world'
import type { Section } from './section'

const questionCellsOf = (consult: ProductQuestion, content: string) => ({
  商品: productAndSkuById(consult.productId)!.product.name,
  内容: content,
})

/** Buttons to publish or delete a question or reply that is held back because of banned words. */
const publishOrDeleteActions = <Entry extends ProductQuestion | QuestionAnswer>(entries: Entry[], entry: Entry) => ({
  发布: () => (entry.isHeld = false),
  // Compares the objects themselves, so `entry` must come from `entries` and not be a copy.
  删除: () => dropRows(entries, (other) => other === entry),
})

export const questionsSection: Section = {
  title: '提问与咨询',
  // A held question can be published or deleted, but not answered yet. Once published, it stays
  // here with a reply button if it has no `kind` and no visible answer.
  rows: () =>
    allConsults
      .filter((consult) => consult.isHeld || (!consult.kind && !visibleAnswersOf(consult).length))
      .map((consult) => ({
        id: consult.id,
        cells: questionCellsOf(consult, consult.content),
        actions: consult.isHeld
          ? publishOrDeleteActions(allConsults, consult)
          : { 回复: () => answerQuestionAsShop(consult.id) },
      })),
}

export const answersToApproveSection: Section = {
  title: '待审核回答',
  // The product is found through the question, which must still exist.
  rows: () =>
    questionAnswers
      .filter(({ isHeld }) => isHeld)
      .map((answer) => ({
        id: answer.id,
        cells: questionCellsOf(
          allConsults.find(({ id }) => id === answer.consultId)!,
          answer.content,
        ),
        actions: publishOrDeleteActions(questionAnswers, answer),
      })),
}
