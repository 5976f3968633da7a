/*
 * Mounts `KitFeedback` to check that the template itself shows `NaN` as "--"; both amounts in the
 * first title are `NaN`.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { showToast } from '@/kit/feedback'
import KitFeedback from '@/kit/KitFeedback.vue'

test.each([
  [`满${Number('若干')}件减${12 - Number('待定')}元`, '满--件减--元'],
  ['香蕉 Banana', '香蕉 Banana'],
])('"%s" reads "%s" in every template', (title, shown) => {
  showToast({ title })
  expect(mount(KitFeedback).get('.kit-toast').text()).toBe(shown)
})
