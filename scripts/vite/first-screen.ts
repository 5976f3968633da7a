import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { build, type Plugin, type Rolldown } from 'vite'
import { oldestVersions, buildTarget } from '../oldest-versions.mjs'

const root = fileURLToPath(new URL('../..', import.meta.url))

/**
 * Returns the page's security policy. Only the app's own script files and the given inline `scripts` may run. Pictures,
 * embedded pages and the back end may be on any host.
 *
 * On older phones, Capacitor inserts a script of its own into the page. The policy must come after this script, or else
 * the script would be blocked.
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

/**
 * Puts the scripts that run before the app into index.html itself. The app's styles move to the end of the page, so
 * that they don't delay the first screen.
 */
export function firstScreen(): Plugin {
  let mode: string // mode of the app's build, which the inline scripts need, too
  return {
    name: 'first-screen',
    configResolved: (config) => void ({ mode } = config),
    transformIndexHtml: {
      order: 'post',
      async handler(html, { server }) {
        const notice = `${readFileSync(`${root}src/renew-web-view.js`, 'utf8')}tellToRenew(${oldestVersions.webview_android})`
        const scripts = [notice, await bundle('src/before-start.ts', mode)]
        const styles = html.match(/ *<link rel="stylesheet".*\n/g) ?? []
        for (const link of styles) html = html.replace(link, '')
        const policy = server ? '' : policyFor(scripts) // no policy in development: live reload adds inline scripts
        return html
          .replace(
            '<!-- before-start -->',
            () => policy + scripts.map((script) => `<script>${script}</script>`).join(''),
          )
          .replace('</body>', `${styles.join('')}  </body>`)
      },
    },
    // Styles of pages must come after the app's own styles, which they override. The app's styles are at the end of the
    // body, so the pages' styles are added there, too.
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
    build: { target: buildTarget, write: false, rolldownOptions: { input: root + file, output: { format: 'iife' } } },
  })
  const [script] = (result as Rolldown.RolldownOutput).output
  return script.code.trim()
}
