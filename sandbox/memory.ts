import { mkdirSync, readFileSync, readdirSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { deserialize, serialize } from 'node:v8'
import { createTown, type Town } from './town/town.ts'

const FILE = 'node_modules/.cache/kelvora/town'

/** Changes with the sandbox's code, whose records an older town may not fit. */
function version() {
  const files = readdirSync('sandbox', { recursive: true, encoding: 'utf8' })
  return Math.max(...files.map((file) => statSync(join('sandbox', file)).mtimeMs))
}

interface Kept {
  key: string
  /** When the town began, by which browsers tell it from the one before */
  begun: number
  town: Town
}

/** The town as the last run left it, else a new one; `keep` stores it for the next. */
export function rememberedTown(extraCompanies: number) {
  const key = `${version()} ${extraCompanies}`
  let kept: Kept | undefined
  try {
    kept = deserialize(readFileSync(FILE)) as Kept
  } catch {
    // no town was stored yet
  }
  const current = kept?.key === key ? kept : { key, begun: Date.now(), town: createTown(extraCompanies) }
  const keep = () => {
    mkdirSync(dirname(FILE), { recursive: true })
    writeFileSync(FILE, serialize(current))
  }
  return { ...current, keep }
}
