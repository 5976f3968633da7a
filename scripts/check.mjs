// Runs all checks for `npm test`. The builds, style checks and unit tests run side by side, then the shopper stories in
// Chromium. The type check may still be running during the stories.
import { spawn } from 'node:child_process'

// NODE_ENV is removed, since each tool sets its own value. A value from outside would build another app, or switch off
// the sandbox's controls, which the stories need.
const { NODE_ENV: _, ...env } = process.env

/** Runs one check and prints its result. With `isLong`, the output is printed while the check runs. */
const runCheck = (name, command, isLong = false) =>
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

const built = runCheck('build', 'vite build --logLevel warn')
const builtForPhones = runCheck('build for phones', 'npm run build:phone-stories')
// The type check waits for both builds, since they write the list of components that it reads. The stories don't wait
// for the type check, since it takes long and keeps only one core busy.
const types = Promise.all([built, builtForPhones]).then(() => runCheck('types', 'vue-tsc --noEmit'))
const checks = await Promise.all([
  built,
  builtForPhones,
  built.then((isBuilt) => isBuilt && runCheck('size', 'node scripts/size.mjs')),
  built.then((isBuilt) => isBuilt && runCheck('styles', 'node scripts/styles.mjs')),
  runCheck('format', 'oxfmt --check'),
  runCheck('lint', 'oxlint'),
  runCheck('templates', 'eslint --cache --cache-location node_modules/.cache/eslint src'),
  runCheck('layers', 'node scripts/layers.mjs'),
  runCheck('texts', 'node --import tsx scripts/check-number-fields.ts'),
  runCheck('units', 'vitest run'),
])
const isFine = checks.every(Boolean) && (await runCheck('stories', 'playwright test', true))
process.exit((await types) && isFine ? 0 : 1)
