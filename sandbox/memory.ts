import { mkdirSync, readFileSync, readdirSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { deserialize, serialize } from 'node:v8'
import { createTown, type Town } from './town/town'

const FILE = 'node_modules/.cache/kelvora/town'

/** Changes with the sandbox's code, whose records an older town may not fit. */
function version() {
  const files = readdirSync('sandbox', { recursive: true, encoding: 'utf8' })
  return Math.max(...files.map((file) => statSync(join('sandbox', file)).mtimeMs))
}

/** The town as the last run left it, else a new one; `keep` stores it for the next. */
export function rememberedTown(extraCompanies: number) {
  const key = `${version()} ${extraCompanies}`
  let town: Town | undefined
  try {
    const kept = deserialize(readFileSync(FILE)) as { key: string; town: Town }
    if (kept.key === key) town = kept.town
  } catch {
    // there is none yet
  }
  const current = town ?? createTown(extraCompanies)
  const keep = () => {
    mkdirSync(dirname(FILE), { recursive: true })
    writeFileSync(FILE, serialize({ key, town: current }))
  }
  return { town: current, keep }
}
