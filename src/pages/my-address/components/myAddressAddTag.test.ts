/*
 * Plays a user who picks, types and clears an address label, and checks which label the form ends
 * up with.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import myAddressAddTag from './myAddressAddTag.vue'

/**
 * Mounts `myAddressAddTag` as the address form does: each label that the component reports is passed back as `tagTxt`.
 */
function mountTag(label: string) {
  const tag = mount(myAddressAddTag, {
    props: { tagTxt: label, onUpdate: (text: string) => tag.setProps({ tagTxt: text }) },
  })
  // Buttons are found by their exact text, so `press('')` taps the first one without text.
  const press = (text: string) =>
    tag
      .findAll('button')
      .find((button) => button.text() === text)!
      .trigger('click')
  const type = async (text: string) => {
    await tag.find('input').setValue(text)
    await tag.find('input').trigger('blur')
  }
  // `label` is a function because the prop changes with the component's updates.
  return { tag, press, type, label: () => tag.props('tagTxt') }
}

test('a typed address label is used even without a tap on "确定"', async () => {
  const { press, type, label } = mountTag('家')
  await press('')
  await type('公寓')
  expect(label()).toBe('公寓')
  // A tap on the chosen label removes it, and another tap chooses it again.
  await press('公寓')
  expect(label()).toBe('')
  await press('公寓')
  expect(label()).toBe('公寓')
})

test('clearing an address label removes it, but leaving a new label empty keeps the old one', async () => {
  const { tag, press, type, label } = mountTag('爸妈家')
  expect(tag.text()).toContain('爸妈家')
  await press('编辑')
  await type('')
  expect(label()).toBe('')
  await tag.setProps({ tagTxt: '公司' })
  // Here a new label is started instead of editing the current one, so empty text changes nothing.
  await press('')
  await type('')
  expect(label()).toBe('公司')
})
