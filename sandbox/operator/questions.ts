import {
  answerAsShop,
  answersOf,
  consultAnswers,
  consults as allConsults,
  dropRows,
  goodsOf,
  type Consult,
  type ConsultAnswer,
} from '../world'
import type { Section } from './section'

const cellsOf = (consult: Consult, content: string) => ({
  商品: goodsOf(consult.productId)!.product.name,
  内容: content,
})

/** Buttons to publish or delete a question or reply that is held back because of banned words. */
const publishOrDeleteActions = <Entry extends Consult | ConsultAnswer>(entries: Entry[], entry: Entry) => ({
  发布: () => (entry.isHeld = false),
  删除: () => dropRows(entries, (other) => other === entry),
})

export const consults: Section = {
  title: '提问与咨询',
  rows: () =>
    allConsults
      .filter((consult) => consult.isHeld || (!consult.kind && !answersOf(consult).length))
      .map((consult) => ({
        id: consult.id,
        cells: cellsOf(consult, consult.content),
        actions: consult.isHeld
          ? publishOrDeleteActions(allConsults, consult)
          : { 回复: () => answerAsShop(consult.id) },
      })),
}

export const answers: Section = {
  title: '待审核回答',
  rows: () =>
    consultAnswers
      .filter(({ isHeld }) => isHeld)
      .map((answer) => ({
        id: answer.id,
        cells: cellsOf(
          allConsults.find(({ id }) => id === answer.consultId)!,
          answer.content,
        ),
        actions: publishOrDeleteActions(consultAnswers, answer),
      })),
}
