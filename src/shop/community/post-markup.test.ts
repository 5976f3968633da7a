import { expect, test } from 'vitest'
import { postMarkup, typedText } from './post-markup'

const read = (text: string) => {
  const box = document.createElement('div')
  box.innerHTML = postMarkup(text)
  return box
}

test.each([
  ['1<2 & 3', '1<2 & 3'],
  ['1&lt;2 &amp; 3', '1<2 & 3'],
  ['<script>alert(1)</script>', '<script>alert(1)</script>'],
  ['<a href="https://x.test" style="position:fixed;inset:0">去</a>', undefined],
  ['<img src=x onerror=alert(1)>', undefined],
  ['<b onclick="alert(1)">粗', undefined],
  ['<br onclick="alert(1)">', undefined],
])('%s is text', (text, shown = text) => {
  const box = read(text)
  expect(box.textContent).toBe(shown)
  expect(box.children).toHaveLength(0)
})

test('line breaks, bold and https pictures work, whatever else a tag carries', () => {
  const box = read('一\n二<br>三<b>四</b><IMG class="a" src="https://x.test/a.jpg" onerror="alert(1)">')
  expect(box.querySelectorAll('br')).toHaveLength(2)
  expect(box.querySelector('b')!.textContent).toBe('四')
  const picture = box.querySelector('img')!
  expect(picture.src).toBe('https://x.test/a.jpg')
  expect(picture.getAttributeNames()).toEqual(['src', 'alt', 'style'])
  expect(read('<img src="http://x.test/a.jpg">').querySelector('img')).toBeNull()
})

test('the editor shows a saved text as it was typed', () => {
  expect(typedText('1&lt;2 &amp; 3<br>二<b>粗</b>&amp;lt;')).toBe('1<2 & 3\n二<b>粗</b>&lt;')
})
