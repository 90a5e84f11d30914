import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { build } from 'vite'
import { neededSettings } from '../scripts/neededsettings'

const root = mkdtempSync(join(tmpdir(), 'kelvora-build-'))
afterAll(() => rmSync(root, { recursive: true }))

const server = 'VITE_SERVER_HOST=api.example.com\nVITE_SAND_DOLLAR_DOMAIN=sand.example.com\n'
test.each([
  ['the demo needs no settings', '', 'built'],
  [
    'a build for a real server names what is empty',
    `${server}VITE_SAND_DOLLAR_NAME_DOMAIN=`,
    'needs VITE_SAND_DOLLAR_NAME_DOMAIN:',
  ],
  ['a build for a real server has both', `${server}VITE_SAND_DOLLAR_NAME_DOMAIN=names.example.com`, 'built'],
])('%s', async (_, settings, expected) => {
  writeFileSync(join(root, 'index.html'), '')
  writeFileSync(join(root, '.env.local'), settings)
  const built = build({
    root,
    configFile: false,
    logLevel: 'silent',
    plugins: [neededSettings()],
    build: { write: false },
  })
  expect(await built.then(() => 'built', String)).toMatch(expected)
})
