import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { build, type Plugin, type Rolldown } from 'vite'
import { floor, target } from '../floor.mjs'

const root = fileURLToPath(new URL('../..', import.meta.url))

/**
 * Only the app's own scripts run, and `scripts` within the page. Pictures, outside pages and the back end may be on any host.
 * It stands behind the place where Capacitor puts its own script on older phones.
 */
function policyFor(scripts: string[]) {
  const hashes = scripts.map((script) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`)
  const rules = [
    'default-src * data: blob:',
    `script-src 'self' ${hashes.join(' ')}`,
    "style-src 'self' 'unsafe-inline'",
    "object-src 'none'",
    "base-uri 'none'",
  ]
  return `<meta http-equiv="Content-Security-Policy" content="${rules.join('; ')}" />`
}

/** Puts what runs before the app into index.html itself, and lets nothing of the app hold back what is painted there. */
export function firstScreen(): Plugin {
  let mode: string // both scripts have the settings of one build
  return {
    name: 'first-screen',
    configResolved: (config) => void ({ mode } = config),
    transformIndexHtml: {
      order: 'post',
      async handler(html, { server }) {
        const notice = `${readFileSync(`${root}src/renew-web-view.js`, 'utf8')}tellToRenew(${floor.webview_android})`
        const scripts = [notice, await bundle('src/before-start.ts', mode)]
        const styles = html.match(/ *<link rel="stylesheet".*\n/g) ?? []
        for (const link of styles) html = html.replace(link, '')
        const policy = server ? '' : policyFor(scripts) // live reload brings scripts of its own
        return html
          .replace(
            '<!-- before-start -->',
            () => policy + scripts.map((script) => `<script>${script}</script>`).join(''),
          )
          .replace('</body>', `${styles.join('')}  </body>`)
      },
    },
    // Pages' styles count over the app's own, as in development: they have to follow it into the body.
    transform: {
      filter: { id: /vite\/preload-helper/ },
      handler(code) {
        if (!code.includes('document.head.appendChild')) this.error('Where does Vite put the styles of pages now?')
        return code.replace('document.head.appendChild', 'document.body.appendChild')
      },
    },
  }
}

async function bundle(file: string, mode: string) {
  const result = await build({
    root,
    mode,
    configFile: false,
    logLevel: 'silent',
    resolve: { alias: { '@': `${root}src` } },
    build: { target, write: false, rolldownOptions: { input: root + file, output: { format: 'iife' } } },
  })
  const [script] = (result as Rolldown.RolldownOutput).output
  return script.code.trim()
}
