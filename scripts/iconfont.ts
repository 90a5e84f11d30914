import type { Plugin } from 'vite'

/** The font as data, and an address from which a browser would fetch it otherwise */
const inStyles = /url\(data:font\/woff2[^,]*,([^)]+)\)\s*format\("woff2"\)(,\s*url\([^)]*\)\s*format\("woff"\))?/g

/** Takes the icon font out of the style sheet, so that only a screen that shows an icon of it loads it. */
export const iconFont = (): Plugin => ({
  name: 'icon-font',
  apply: 'build',
  generateBundle(_, bundle) {
    for (const file of Object.values(bundle)) {
      if (file.type !== 'asset' || !file.fileName.endsWith('.css')) continue
      file.source = String(file.source).replace(inStyles, (_, font: string) => {
        const id = this.emitFile({ type: 'asset', name: 'icons.woff2', source: Buffer.from(font, 'base64') })
        return `url(./${this.getFileName(id).split('/').pop()}) format("woff2")`
      })
    }
  },
})
