/*
 * Wraps a title and ready-made markup in a complete, centred HTML page for phone widths and
 * returns it as a response. The first button gets the filled red style, so callers should put the
 * main action first.
 */
import { html } from 'hono/html'

/** Returns a page of the payment provider, which the sandbox simulates, too. */
export async function paymentProviderPage(title: string, content: ReturnType<typeof html>) {
  // Hono's `html` escapes plain strings such as `title` but inserts `content` as markup, because
  // it is itself a result of `html`. That result may be a promise, hence the `await`.
  const page = await html`<!doctype html>
    <html lang="zh-CN">
      <head>
        <meta charset="UTF-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>${title}</title>
        <style>
          body {
            margin: 0 auto;
            max-width: 480px;
            padding: 64px 24px;
            box-sizing: border-box;
            color: #262626;
            font:
              16px/1.6 system-ui,
              'PingFang SC',
              'Noto Sans CJK SC',
              sans-serif;
            text-align: center;
          }
          strong {
            display: block;
            margin: 8px 0 48px;
            font-size: 40px;
          }
          button {
            display: block;
            width: 100%;
            min-height: 48px;
            margin-top: 12px;
            border: 1px solid #ddd;
            border-radius: 24px;
            background: #fff;
            color: inherit;
            font: inherit;
          }
          button:first-of-type {
            border-color: #f00;
            background: #f00;
            color: #fff;
          }
        </style>
      </head>
      <body>
        ${content}
      </body>
    </html>`
  // The charset in the header matches the meta tag and keeps Chinese text readable.
  return new Response(String(page), { headers: { 'content-type': 'text/html; charset=utf-8' } })
}
