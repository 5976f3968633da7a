/*
 * Checks both directions of a post's markup: `safePostHtml` for showing it and `toTypedText` for
 * editing it. The HTML is parsed into a detached element, so most checks look at the elements and
 * attributes that a browser would create, not at the string.
 */
import { expect, test } from 'vitest'
import { safePostHtml, toTypedText } from './post-markup'

const renderPost = (text: string) => {
  const box = document.createElement('div')
  box.innerHTML = safePostHtml(text)
  return box
}

// Without a second value, the text must appear exactly as it was typed. Text that is already
// escaped isn't escaped twice.
test.each([
  ['1<2 & 3', '1<2 & 3'],
  ['1&lt;2 &amp; 3', '1<2 & 3'],
  ['<script>alert(1)</script>', '<script>alert(1)</script>'],
  ['<iframe src="https://x.test" style="position:fixed;inset:0">去</iframe>', undefined],
  ['<img src=x onerror=alert(1)>', undefined],
  ['<img src="javascript:alert(1)">', undefined],
  ['<base href="https://x.test">', undefined],
])('a post shows %s as text, not as HTML', (text, shown = text) => {
  const box = renderPost(text)
  expect(box.textContent).toBe(shown)
  expect(box.children).toHaveLength(0)
})

test('line breaks, bold text and paragraphs of a post are kept, but without their attributes', () => {
  const box = renderPost(
    '一\n二<br onclick="alert(1)">三<p style="position:fixed"><SPAN class="a">四</SPAN><b onclick="a()">五</b><a href="https://x.test">六</a></p>',
  )
  // One break comes from the typed line break, the other from the `br` tag that lost its handler.
  expect(box.querySelectorAll('br')).toHaveLength(2)
  expect(box.textContent).toBe('一二三四五六')
  expect(box.querySelector('p')!.innerHTML).toBe('<span>四</span><b>五</b><a>六</a>')
  expect(box.querySelectorAll('[style], [class], [onclick], [href]')).toHaveLength(0)
})

test('line breaks between the HTML tags of a post add no empty lines', () => {
  const box = renderPost('<div>\n  <h2 id="a">一</h2>\n\n  <ul>\n<li><em>二</em>\n三</li>\n</ul>\n</div>')
  // Only the break after `em` survives, since `em` doesn't start a new line by itself.
  expect(box.innerHTML).toBe('<div><h2>一</h2><ul><li><em>二</em><br>三</li></ul></div>')
})

test.each([
  ['https://x.test/a.jpg', 'https://x.test/a.jpg'],
  ['//x.test/a.jpg?a=1&amp;b=2', 'https://x.test/a.jpg?a=1&b=2'],
  ['/upload/a.jpg', expect.stringMatching(/^http:.*\/upload\/a\.jpg/)],
])('a post shows a picture from %s without its event handlers', (source, shown) => {
  const picture = renderPost(`<IMG class="a" src='${source}' onerror="alert(1)">`).querySelector('img')!
  expect(picture.src).toEqual(shown)
  // The tag is built anew from its source alone, so `class` and `onerror` are gone and the order
  // of attributes is fixed.
  expect(picture.getAttributeNames()).toEqual(['src', 'alt', 'style'])
})

test('the editor shows a saved post as it was typed', () => {
  // Entities are decoded in a single pass, so `&amp;lt;` ends as `&lt;` and not as "<".
  expect(toTypedText('1&lt;2 &amp; 3<br>二<b>粗</b>&amp;lt;')).toBe('1<2 & 3\n二<b>粗</b>&lt;')
  // The closing tag at the very end adds no line break.
  expect(toTypedText('<p class="a">一</p><p><span>二</span></p>')).toBe('一\n二')
  expect(toTypedText('it&#39;s&nbsp;&quot;好&quot;')).toBe('it\'s "好"')
})
