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
 * Given a single worker, vitest would run all units in one window, where each finds what the others have left there.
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
    // Finds <mButton> by its file src/components/**/mButton.vue, for each page by itself.
    components({ dirs: ['src/components', 'src/shop'], dts: 'src/components.d.ts', directives: false }),
    icons({
      compiler: 'vue3',
      // The text or label beside an icon says what it means.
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
    chunkSizeWarningLimit: 400, // the largest are fetched when first used
    modulePreload: { polyfill: false },
    rolldownOptions: {
      checks: {
        ineffectiveDynamicImport: false, // the first pages stand in the page table too
        bundlerTimings: false, // on a slow machine they look like a fault
      },
      // Who imports one hook doesn't need the others.
      treeshake: { moduleSideEffects: [{ test: /[\\/]src[\\/]hooks[\\/]/, sideEffects: false }] },
      output: {
        codeSplitting: {
          // One file for the first screen, one for the blocks below it and one for what many pages need: many small
          // ones keep a slow network waiting. What up to four pages share would burden all others; it lies in one file
          // for each feature and each room of the shop.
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
    testTimeout: 30_000, // a busy machine is no fault
    hookTimeout: 30_000,
    projects: [
      {
        extends: true,
        test: {
          name: 'app',
          include: ['{src,scripts}/**/*.test.ts'],
          setupFiles: 'src/test-setup.ts',
          environment: 'happy-dom',
          pool: 'vmThreads', // a window of its own for each file, in a quarter of the time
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
          isolate: false, // the world takes longer to load than most tests
        },
      },
    ],
  },
})
