import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import icons from 'unplugin-icons/vite'
import components from 'unplugin-vue-components/vite'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { busyButtons } from './scripts/vite/busy-buttons.ts'
import { compileHints } from './scripts/vite/compile-hints.ts'
import { firstScreen } from './scripts/vite/first-screen.ts'
import { buildTarget } from './scripts/oldest-versions.mjs'
import { rpx } from './scripts/vite/rpx.ts'
import { sandboxInDev } from './scripts/vite/sandbox-in-dev.ts'
import { shownTexts } from './scripts/vite/shown-texts.ts'

/**
 * Makes vitest use at least two workers. A single one would run all test files in the same `window`, where each finds
 * what the others have left.
 */
const severalWorkers: Plugin = {
  name: 'several-workers',
  configureVitest({ vitest, project }) {
    const workers = project.config.maxWorkers ?? vitest.config.maxWorkers ?? availableParallelism() - 1
    if (workers < 2) project.config.maxWorkers = 2
  },
}

export default defineConfig({
  plugins: [
    vue({ features: { optionsAPI: false } }),
    shownTexts(),
    busyButtons(),
    // Imports the component of a tag: `<mButton>` is the mButton.vue in src/components/.
    components({ dirs: ['src/components', 'src/shop'], dts: 'src/components.d.ts', directives: false }),
    icons({
      compiler: 'vue3',
      // Hides icons from screen readers, since the text or label beside an icon says what it means.
      iconCustomizer: (_set, _icon, props) => void (props['aria-hidden'] = 'true'),
    }),
    firstScreen(),
    sandboxInDev(),
    compileHints(),
    severalWorkers,
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  css: { postcss: { plugins: [rpx()] } },
  server: { port: Number(process.env.PORT ?? 8080), host: true },
  build: {
    target: buildTarget,
    chunkSizeWarningLimit: 400, // the largest files load only when they are first needed
    modulePreload: { polyfill: false },
    rolldownOptions: {
      checks: {
        ineffectiveDynamicImport: false, // the page table imports the first pages, too, although they load at the start anyway
        bundlerTimings: false, // on a slow machine, these warnings look like a fault
      },
      // Leaves out hooks that a page doesn't use, although src/hooks/index.ts exports all of them together.
      treeshake: { moduleSideEffects: [{ test: /[\\/]src[\\/]hooks[\\/]/, sideEffects: false }] },
      output: {
        codeSplitting: {
          // On a slow network, a few large files load faster than many small ones. So there is one for the first
          // screen, one for the retailer's blocks, and one for code that at least five files use. Code that fewer files
          // share is in one file per feature, since most pages don't need it.
          groups: [
            { name: 'first', test: /[\\/]src[\\/]main\.ts$/, priority: 1 },
            { name: 'blocks', test: /[\\/]cms[\\/]block-files\.ts$/ },
            { name: 'shared', test: /[\\/]src[\\/]/, minShareCount: 5 },
            {
              name: (file) => /[\\/]src[\\/](?:pages|shop)[\\/]([\w-]+)/.exec(file)?.[1] ?? null,
              debugName: 'by feature',
              minShareCount: 2,
            },
          ],
        },
      },
    },
  },
  test: {
    silent: 'passed-only', // passing tests print nothing
    testTimeout: 30_000, // for busy machines
    hookTimeout: 30_000,
    projects: [
      {
        extends: true,
        test: {
          name: 'app',
          include: ['{src,scripts}/**/*.test.ts'],
          setupFiles: 'src/test-setup.ts',
          environment: 'happy-dom',
          pool: 'vmThreads', // gives each test file a `window` of its own, in a quarter of the usual time
        },
      },
      {
        extends: true,
        test: {
          name: 'sandbox',
          include: ['sandbox/**/*.test.ts'],
          setupFiles: 'sandbox/test-setup.ts',
          env: { SANDBOX_TIME: '2026-06-10T10:30:00+08:00' },
          pool: 'threads',
          isolate: false, // loading the sandbox's records takes longer than most tests
        },
      },
    ],
  },
})
