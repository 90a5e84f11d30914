/*
 * Builds a bare page with the `neededSettings` plugin and checks which settings let the build
 * pass. The page lives in a temporary folder that is removed at the end.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { build } from 'vite'
import { neededSettings } from '../scripts/neededsettings'

/** A page with nothing on it, and no settings of its own */
const root = mkdtempSync(join(tmpdir(), 'kelvora-build-'))
writeFileSync(join(root, 'index.html'), '')
afterAll(() => {
  vi.unstubAllEnvs()
  rmSync(root, { recursive: true })
})

test.each([
  ['the demo needs no settings', '', '', 'built'],
  ['a build for a real server names what is missing', 'api.example.com', '', 'needs VITE_SAND_DOLLAR_NAME_DOMAIN:'],
  ['a build for a real server has both domains', 'api.example.com', 'names.example.com', 'built'],
])('%s', async (_, host, names, expected) => {
  vi.stubEnv('VITE_SERVER_HOST', host)
  // Set in all rows, so the domain for names is the one that can be missing.
  vi.stubEnv('VITE_SAND_DOLLAR_DOMAIN', 'accounts.example.com')
  vi.stubEnv('VITE_SAND_DOLLAR_NAME_DOMAIN', names)
  const plugins = [neededSettings()]
  const built = build({ root, configFile: false, logLevel: 'silent', plugins, build: { write: false } })
  // An error becomes its text, so one pattern fits success and failure alike.
  expect(await built.then(() => 'built', String)).toMatch(expected)
})
