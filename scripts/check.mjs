// `npm test`: builds, style, types and units side by side, then the shopper stories in Chromium.
import { spawn } from 'node:child_process'

// Each tool sets NODE_ENV as it needs it; one from outside would build another app, or close the sandbox to the stories.
const { NODE_ENV: _, ...env } = process.env

/** What takes minutes tells how far it is, line by line. */
const run = (name, command, isLong = false) =>
  new Promise((resolve) => {
    const start = Date.now()
    const child = spawn(command, { shell: true, env: { ...env, FORCE_COLOR: '0' } })
    let output = ''
    const add = (text) => (isLong ? process.stdout.write(text) : (output += text))
    child.stdout.on('data', add)
    child.stderr.on('data', add)
    child.on('close', (code) => {
      console.log(`${code ? '✗' : '✓'} ${name}  ${((Date.now() - start) / 1000).toFixed(1)} s`)
      if (code) console.log(output)
      resolve(!code)
    })
  })

const built = run('build', 'vite build --logLevel warn')
const builtForPhones = run('build for phones', 'npm run build:phone-stories')
// A build also writes down which components exist. The types take one core for long: the stories need not wait for them.
const types = Promise.all([built, builtForPhones]).then(() => run('types', 'vue-tsc --noEmit'))
const checks = await Promise.all([
  built,
  builtForPhones,
  built.then((isBuilt) => isBuilt && run('size', 'node scripts/size.mjs')),
  built.then((isBuilt) => isBuilt && run('styles', 'node scripts/styles.mjs')),
  run('format', 'oxfmt --check'),
  run('lint', 'oxlint'),
  run('templates', 'eslint --cache --cache-location node_modules/.cache/eslint src'),
  run('layers', 'node scripts/layers.mjs'),
  run('texts', 'node --import tsx scripts/answer-texts.ts'),
  run('units', 'vitest run'),
])
const isFine = checks.every(Boolean) && (await run('stories', 'playwright test', true))
process.exit((await types) && isFine ? 0 : 1)
