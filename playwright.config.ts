import { spawnSync } from 'node:child_process'
import { cpus } from 'node:os'
import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/chromium.mjs'

// Keeps each browser on one core. Its processes exchange messages all the time, which takes a fifth less time this way
// on a virtual machine.
const worker = process.env.TEST_PARALLEL_INDEX
if (worker && process.platform === 'linux') {
  const core = Number(worker) % cpus().length
  spawnSync('taskset', ['--all-tasks', '--cpu-list', '--pid', String(core), String(process.pid)])
}

// The stories and their sandbox begin at a fixed time, since flash sales and other offers change by the hour.
process.env.SANDBOX_TIME = '2026-06-10T10:30:00+08:00'

const port = Number(process.env.STORY_PORT ?? 8181)
const executablePath = findChromium()

export default defineConfig({
  testDir: 'tests',
  fullyParallel: true,
  workers: '100%',
  // In CI, a failed story is repeated, since a shared machine may be busy for a moment. The report calls such a story
  // flaky.
  retries: process.env.CI ? 2 : 0,
  reporter: 'list',
  // Long timeouts, since pages load slowly on a busy machine.
  timeout: 60_000,
  expect: { timeout: 15_000 },
  use: {
    // Traces contain no pictures, since these would double the time of the stories.
    trace: { mode: 'retain-on-failure', snapshots: false, screenshots: false, sources: false },
    baseURL: `http://localhost:${port}`,
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    launchOptions: {
      executablePath,
      // The phone app is built for a back end at `shop.lumeno.test`. This address leads to the sandbox here.
      args: [
        `--host-resolver-rules=MAP shop.lumeno.test 127.0.0.1:${port}`,
        `--ip-address-space-overrides=127.0.0.1:${port}=public`,
      ],
    },
  },
  webServer: {
    command: 'node --import tsx sandbox/main.ts',
    env: { PORT: String(port), SANDBOX_DATA: '', SANDBOX_NULLS: '1' },
    url: `http://localhost:${port}`,
    stdout: 'ignore',
  },
})
