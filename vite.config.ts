import { existsSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import { VantResolver } from '@vant/auto-import-resolver'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { firstScreenSize } from './scripts/firstscreensize.ts'
import { iconFont } from './scripts/iconfont.ts'
import { neededSettings } from './scripts/neededsettings.ts'
import { workerLicence } from './scripts/workerlicence.ts'
import { sandboxServer } from './sandbox/viteplugin.ts'

const LICENCES = 'license.md'

export default defineConfig({
  base: './',
  plugins: [
    vue(),
    // Vant's components and their styles are taken from the templates, so that a screen loads only its own; src/ui/vant
    // has this app's own in place of some
    components({ dirs: ['src/ui/vant'], dts: false, resolvers: [VantResolver()] }),
    neededSettings(),
    sandboxServer(),
    iconFont(),
    firstScreenSize(150),
    workerLicence(LICENCES),
  ],
  build: {
    target: 'es2022',
    license: { fileName: LICENCES },
    rolldownOptions: {
      output: {
        // one file for what a visitor sees first, and one for the home of a user
        codeSplitting: {
          groups: [
            { name: 'start', test: /\/src\/(main\.ts|areas\/account\/visitorhome\.vue)/, priority: 2 },
            { name: 'home', test: /\/src\/areas\/categories\/userhome\.vue/, priority: 1 },
          ],
        },
      },
    },
  },
  define: { 'import.meta.env.ANDROID_PUSH': existsSync('android/app/google-services.json') },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  worker: { format: 'es' },
  test: {
    include: ['tests/**/*.test.ts', 'src/**/*.test.ts', 'sandbox/**/*.test.ts'],
    setupFiles: ['tests/setup.ts'],
    // the tests live in the demo town, whatever server .env.local names
    env: { VITE_SERVER_HOST: '', VITE_SAND_DOLLAR_DOMAIN: '', VITE_SAND_DOLLAR_NAME_DOMAIN: '' },
    environment: 'node',
    silent: 'passed-only',
    // a busy machine takes its time
    testTimeout: 30_000,
    server: { deps: { inline: ['vant'] } },
  },
})
