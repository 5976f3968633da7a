/*
 * Mounts three steps and checks which state class each one has for a given `current`, first as a
 * number and then as a text.
 */
import { mount } from '@vue/test-utils'
import { h, nextTick } from 'vue'
import { expect, test } from 'vitest'
import mStep from './mStep.vue'
import mSteps from './mSteps.vue'

test('the steps before the current one are finished, whether `current` is a number or a text', async () => {
  const steps = mount(mSteps, {
    props: { current: 1 },
    slots: { default: () => ['申请', '审核', '退款'].map((title) => h(mStep, { title })) },
  })
  const stepStates = () =>
    steps.findAll('.step').map((step) => ['finish', 'process'].find((state) => step.classes(state)) ?? '')
  // Lets updates that mounting has queued reach the page first.
  await nextTick()
  expect(stepStates()).toEqual(['finish', 'process', ''])
  // Steps count from 0, so '2' means the third one.
  await steps.setProps({ current: '2' })
  expect(stepStates()).toEqual(['finish', 'finish', 'process'])
  expect(steps.findAll('.is-first, .is-last').map((step) => step.text())).toEqual(['申请', '退款'])
})
