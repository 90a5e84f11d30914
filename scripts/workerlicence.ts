import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const library = 'node_modules/@sqlite.org/sqlite-wasm'

/** Adds the licence of the database, which a worker brings along, to those that the build finds by itself. */
export const workerLicence = (fileName: string): Plugin => ({
  name: 'worker-licence',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      const notices = bundle[fileName]
      if (notices?.type !== 'asset') return this.error(`the build has no ${fileName}`)
      const { name, version, license } = JSON.parse(readFileSync(`${library}/package.json`, 'utf8'))
      const text = readFileSync(`${library}/LICENSE.md`, 'utf8')
      notices.source = `${String(notices.source)}\n## ${name} - ${version} (${license})\n\n${text}`
    },
  },
})
