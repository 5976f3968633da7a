import { fileURLToPath } from 'node:url'
import { build, type Plugin, type Rolldown } from 'vite'

const root = fileURLToPath(new URL('..', import.meta.url))

/** Puts `src/before-start.ts` into index.html itself, and lets nothing of the app hold back what is painted there. */
export function firstScreen(): Plugin {
  return {
    name: 'first-screen',
    transformIndexHtml: {
      order: 'post',
      async handler(html) {
        const script = await bundle('src/before-start.ts')
        const styles = html.match(/ *<link rel="stylesheet".*\n/g) ?? []
        for (const link of styles) html = html.replace(link, '')
        return html
          .replace('<!-- before-start -->', () => `<script>${script}</script>`)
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

async function bundle(file: string) {
  const result = await build({
    root,
    configFile: false,
    logLevel: 'silent',
    resolve: { alias: { '@': `${root}src` } },
    build: { write: false, rolldownOptions: { input: root + file, output: { format: 'iife' } } },
  })
  const [script] = (result as Rolldown.RolldownOutput).output
  return script.code.trim()
}
