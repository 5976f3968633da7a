/*
 * Mounts real forms with items and inputs, and checks which errors they show, when these appear
 * and go, and where taps on a row lead. `mountForm` builds a form from a model and its rules for
 * the validation tests, which then read the result of `validate`, the toast or the messages beside
 * the fields. The last test needs no form and mounts the rows alone.
 */
import { mount } from '@vue/test-utils'
import { expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent, reactive } from 'vue'
import { feedback } from '@/kit/feedback'
import type { FormRule } from '../parent-links'
import mForm from './mForm.vue'
import mFormItem from './mFormItem.vue'
import mInput from './mInput.vue'

interface Options {
  model: Record<string, unknown>
  rules: Record<string, FormRule | FormRule[]>
  errorType?: 'toast' | 'message'
}

/**
 * Each key of the model becomes a row. A list gets no input, so its row is validated by the
 * model's value alone.
 */
function mountForm(options: Options) {
  const model = reactive(options.model)
  const form = mount(
    defineComponent({
      components: { mForm, mFormItem, mInput },
      // `model` comes after the spread options, so that the template gets the reactive object and
      // not the plain one. The toast is the default that `errorType` may override.
      setup: () => ({ errorType: 'toast', ...options, model }),
      template: `
        <mForm ref="form" :model :rules :error-type="errorType">
          <mFormItem v-for="(value, name) in model" :key="name" :prop="name"><mInput v-if="!Array.isArray(value)" v-model="model[name]" /></mFormItem>
        </mForm>`,
    }),
  )
  const validate = () => form.getComponent(mForm).vm.validate()
  const shownErrors = () => form.findAll('[role=alert]').map((error) => error.text())
  return { form, model, validate, shownErrors }
}

/**
 * The value "slow" takes 30 ms and others 5 ms, so a check that began earlier can end later.
 */
const delayedValidator = (isRight: (value: unknown) => boolean) => (_: FormRule, value: unknown) =>
  new Promise<boolean>((resolve) => setTimeout(() => resolve(isRight(value)), value === 'slow' ? 30 : 5))

// The name fails at once and the card after 5 ms, yet the toast must show the card's message,
// since that field comes first.
test('shows the error of the first invalid field, even if its rule takes longer than others', async () => {
  const { validate } = mountForm({
    model: { card: 'x', name: '' },
    rules: {
      card: { validator: delayedValidator(() => false), message: '卡号不正确' },
      name: [{ required: true, message: '请输入姓名' }],
    },
  })
  expect(await validate()).toBe(false)
  expect(feedback.toast?.title).toBe('卡号不正确')
})

test('validates required fields, lengths and patterns', async () => {
  const rules = {
    count: { required: true, message: '数量' },
    city: { required: true, min: 2, message: '地区' },
    note: { min: 4, max: 6, message: '字数' },
    code: [{ pattern: /^\d+$/, message: '数字' }],
  }
  // A 0 counts as filled in, an empty note passes `min` because it isn't required, and the pattern
  // also accepts a number.
  const right = { count: 0, city: ['上海市', '浦东新区'], note: '', code: 12 }
  // An empty list counts as missing, and the note has three characters where four are needed.
  const wrong = { count: null, city: [], note: '三个字', code: 'a1' }
  expect(await mountForm({ model: right, rules }).validate()).toBe(true)

  const form = mountForm({ model: wrong, rules, errorType: 'message' })
  expect(await form.validate()).toBe(false)
  expect(form.shownErrors()).toEqual(['数量', '地区', '字数', '数字'])
})

test('an error appears only after the first validation, and disappears once the field is right', async () => {
  vi.useFakeTimers()
  // Brings the real timers back even if an expectation fails, or else later tests would hang on
  // fake ones.
  onTestFinished(() => void vi.useRealTimers())
  const { form, validate, shownErrors } = mountForm({
    model: { name: '' },
    rules: { name: { validator: delayedValidator((value) => value === 'right'), required: true, message: '名字' } },
    errorType: 'message',
  })
  const field = form.get('input')
  await field.setValue('wrong')
  await vi.runAllTimersAsync()
  expect(shownErrors()).toEqual([])

  // Awaiting this here would block the test, since the validator's timer runs only with the next
  // line.
  void validate()
  await vi.runAllTimersAsync()
  expect(shownErrors()).toEqual(['名字'])

  // "right" is checked within 5 ms, while the check of "slow" fails after 30 ms. That outdated
  // failure must not bring the error back.
  await field.setValue('slow')
  await field.setValue('right')
  await vi.runAllTimersAsync()
  expect(shownErrors()).toEqual([])
})

test('a tap on a field’s label or arrow activates the field', async () => {
  const opened: string[] = []
  const rows = mount(
    defineComponent({
      components: { mFormItem, mInput },
      setup: () => ({ open: () => opened.push('time'), scan: () => opened.push('scan') }),
      template: `
        <mFormItem label="姓名"><mInput /></mFormItem>
        <mFormItem label="时间"><mInput readonly @click="open" /><template #right><i class="arrow" /></template></mFormItem>
        <mFormItem label="条码"><mInput /><template #right><button class="scan" @click="scan" /></template></mFormItem>`,
    }),
    { attachTo: document.body },
  )
  const labels = rows.findAll('.form-item__label')
  await labels[0].trigger('click')
  // Focus works only for elements in the document, which is why the rows are attached to the body.
  expect(document.activeElement).toBe(rows.find('input').element)
  await labels[1].trigger('click')
  await rows.find('.arrow').trigger('click')
  await rows.find('.scan').trigger('click')
  // The label and the arrow each passed their tap on to the read-only input. The scan button
  // handled its own tap, once.
  expect(opened).toEqual(['time', 'time', 'scan'])
  rows.unmount()
})
