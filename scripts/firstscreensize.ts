/*
 * Adds up the gzipped size of the files that the first screen needs, when the bundle is ready. It
 * starts from the entry chunks and the chunk of the visitor's home page, and follows imports and
 * style sheets into one set, so a shared file counts once.
 */
import { gzipSync } from 'node:zlib'
import type { Plugin } from 'vite'

/** Prints what a phone fetches before it sees the first screen, and fails the build above the limit. */
export function firstScreenSize(limitKb: number): Plugin {
  return {
    name: 'first-screen-size',
    apply: 'build',
    generateBundle(_, bundle) {
      const needed = new Set<string>()
      const take = (file: string) => {
        const chunk = bundle[file]
        // The second check also ends the recursion where chunks import each other.
        if (!chunk || needed.has(file)) return
        needed.add(file)
        if (chunk.type !== 'chunk') return
        // These are static imports only: a screen that is loaded on demand counts only if the loop
        // below starts from it.
        chunk.imports.forEach(take)
        chunk.viteMetadata?.importedCss.forEach(take)
      }
      for (const chunk of Object.values(bundle)) {
        if (chunk.type !== 'chunk') continue
        if (chunk.isEntry || /\/account\/visitorhome\.vue/.test(chunk.facadeModuleId ?? '')) take(chunk.fileName)
      }
      const bytes = [...needed].reduce((sum, file) => {
        const chunk = bundle[file]!
        return sum + gzipSync(chunk.type === 'chunk' ? chunk.code : chunk.source).length
      }, 0)
      const kb = bytes / 1000
      console.log(`first screen over the wire: ${kb.toFixed(1)} kB (gzip), limit ${limitKb} kB`)
      if (kb > limitKb) this.error(`the first screen needs ${kb.toFixed(1)} kB, more than ${limitKb} kB`)
    },
  }
}
