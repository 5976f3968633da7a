// Installs missing packages, and with `--browser` a browser for the tests. Runs by itself before the commands `start`,
// `dev`, `test` and `native` of package.json. Packages may still be missing at this time, so this file and its imports
// use none.
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, copyFileSync, readFileSync } from 'node:fs'
import { findChromium } from './chromium.mjs'

const lock = 'package-lock.json'
const installed = 'node_modules/.installed-lock.json'
const readIfExists = (file) => (existsSync(file) ? readFileSync(file, 'utf8') : '')

/**
 * Whether all packages are installed. npm's own list of them is checked, too, so that nothing is installed again right
 * after `npm install`.
 */
function isInstalled() {
  if (readIfExists(installed) === readIfExists(lock)) return true
  const wanted = JSON.parse(readIfExists(lock)).packages
  const found = JSON.parse(readIfExists('node_modules/.package-lock.json') || '{}').packages ?? {}
  return Object.entries(wanted).every(
    ([path, { version, optional }]) => !path || optional || found[path]?.version === version,
  )
}

if (!isInstalled()) {
  console.log('Installing packages …')
  const npm = process.env.npm_execpath
  const [command, ...args] = npm ? [process.execPath, npm] : ['npm']
  // `--include=dev` is needed if NODE_ENV is "production": npm would then leave out the build tools.
  execFileSync(command, [...args, 'ci', '--include=dev', '--loglevel=error'], { stdio: 'inherit' })
  copyFileSync(lock, installed)
}

if (process.argv.includes('--browser') && !findChromium()) {
  const isRoot = process.getuid?.() === 0
  const hasApt = isRoot && spawnSync('apt-get', ['--version']).status === 0
  if (!(hasApt && installFromDebian()) && !installFromPlaywright()) {
    console.error('The tests need Chromium, which could not be installed: see above. A browser that is')
    console.error('installed already can be named in the setting CHROMIUM: CHROMIUM=/path/to/chrome npm test')
    process.exit(1)
  }
}

function installFromDebian() {
  console.log('Installing Chromium …')
  // Waits up to 120 seconds while another program uses apt, since a new machine may still be installing its updates.
  // `noninteractive` prevents questions that nobody would answer.
  const patience = ['-o', 'DPkg::Lock::Timeout=120']
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  return [['update'], ['install', '-y', '--no-install-recommends', 'chromium-headless-shell', 'fonts-noto-cjk']].every(
    (args) => {
      const { status, stdout, stderr } = spawnSync('apt-get', [...patience, ...args], { encoding: 'utf8', env })
      if (status !== 0) console.error(stdout, stderr)
      return status === 0
    },
  )
}

/** Installs Playwright's own browser, unless it is there already. Playwright finds this browser by itself. */
function installFromPlaywright() {
  const args = ['node_modules/@playwright/test/cli.js', 'install', '--only-shell', 'chromium']
  return spawnSync(process.execPath, args, { stdio: 'inherit' }).status === 0
}
