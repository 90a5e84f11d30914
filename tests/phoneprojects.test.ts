/*
 * Builds both phone projects in a temporary folder and checks what `scripts/phoneprojects.mjs`
 * makes of them. `beforeAll` unpacks the framework's templates, writes a `package.json` with a
 * version and runs the script once; the tests then read the finished files. The folder is shared,
 * and the last test changes versions in it after checking the first ones, so it relies on nobody
 * having raised them before.
 */
import { execFileSync } from 'node:child_process'
import { cpSync, existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { dependencies } from '../package.json'

/** Both phone projects as they come from the framework, completed as `npm run phone` does it */
const folder = mkdtempSync(join(tmpdir(), 'kelvora-phone-'))
const read = (file: string) => readFileSync(join(folder, file), 'utf8')
const files = {
  manifest: 'android/app/src/main/AndroidManifest.xml',
  info: 'ios/App/App/Info.plist',
  privacy: 'ios/App/App/PrivacyInfo.xcprivacy',
  project: 'ios/App/App.xcodeproj/project.pbxproj',
  gradle: 'android/app/build.gradle',
}
const write = (file: string, text: string) => writeFileSync(join(folder, file), text)
const setVersion = (version: string) => write('package.json', JSON.stringify({ version }))

function complete() {
  // The path is resolved here, in the app's own folder, because the child process runs in the
  // temporary one. `import()` gets it as a file URL.
  const script = pathToFileURL(resolve('scripts/phoneprojects.mjs'))
  const call = `import('${script}').then((script) => script.completePhoneProjects())`
  execFileSync(process.execPath, ['-e', call], { cwd: folder })
  return Object.values(files).map(read)
}

beforeAll(() => {
  cpSync('phone', join(folder, 'phone'), { recursive: true })
  for (const [platform, template] of Object.entries({ android: 'android-template', ios: 'ios-pods-template' })) {
    mkdirSync(join(folder, platform))
    const archive = resolve(`node_modules/@capacitor/cli/assets/${template}.tar.gz`)
    execFileSync('tar', ['-xzf', archive], { cwd: join(folder, platform) })
  }
  // The script needs the version before it runs, as build numbers are derived from it.
  setVersion('3.3.9')
  complete()
})
afterAll(() => rmSync(folder, { recursive: true }))

test('the iPhone project gives every reason that a plug-in asks for', () => {
  const manuals = Object.keys(dependencies).map((name) => `node_modules/${name}/README.md`)
  const asked = manuals
    .filter((file) => existsSync(file))
    .flatMap(
      (file) => readFileSync(file, 'utf8').match(/\bNS\w+UsageDescription|NSPrivacyAccessedAPICategory\w+/g) ?? [],
    )
  // Without this an empty list of keys would let the next check pass with nothing compared.
  expect(asked.length).toBeGreaterThan(0)
  // The angle brackets make the key match as a whole element of the file, so a longer key that
  // contains it doesn't count.
  expect(asked.filter((key) => !`${read(files.info)}${read(files.privacy)}`.includes(`>${key}<`))).toEqual([])
})

test('the Android project is made for the system that the store asks for', () => {
  expect(read('android/variables.gradle')).toContain('targetSdkVersion = 36')
})

test('what the projects name is there', () => {
  const resources = join(folder, 'android/app/src/main/res')
  const values = read('android/app/src/main/res/values/styles.xml')
  const there = readdirSync(resources, { recursive: true, encoding: 'utf8' }).join('\n')
  const named = [...read(files.manifest).matchAll(/firebase.*"@(\w+)\/(\w+)"/g)]
  // Colours are looked up in the styles file, other resources among the file names. Two `true`
  // also demand that the manifest names exactly two.
  expect(named.map(([, kind, name]) => (kind === 'color' ? values : there).includes(name!))).toEqual([true, true])

  const project = read(files.project)
  // An id counts as defined where it opens an entry at a depth of two tabs. Any other mention of
  // 24 hex digits must point to such an entry, or the project would refer to something that isn't
  // there.
  const defined = new Set(Array.from(project.matchAll(/^\t\t(\w{24})\b.* = \{/gm), ([, id]) => id))
  expect(project.match(/\b[0-9A-F]{24}\b/g)!.filter((id) => !defined.has(id))).toEqual([])
  const packed = /isa = PBXResourcesBuildPhase;.*?\);/s.exec(project)![0]
  expect(packed).toContain('PrivacyInfo.xcprivacy in Resources')
})

test('a second run leaves them as they are', () => {
  const before = Object.values(files).map(read)
  expect(complete()).toEqual(before)
})

test('a store gets the version of the app as a new build, and one that was raised by hand is not lowered', () => {
  const versions = () =>
    [files.gradle, files.project].map((file) =>
      read(file)
        .match(/(?<=versionCode |versionName |MARKETING_VERSION = |CURRENT_PROJECT_VERSION = )[^;\s]+/g)!
        .join(' '),
    )
  expect(versions()).toEqual(['30309 "3.3.9"', '30309 3.3.9 30309 3.3.9'])
  write(files.gradle, read(files.gradle).replace('30309', '31007'))
  setVersion('3.10.2')
  complete()
  // The build number is major × 10000 + minor × 100 + patch: 3.3.9 gives 30309 and 3.10.2 gives
  // 31002. The 31007 set by hand in Android is higher and stays, while its version name still
  // changes; iOS had 30309 and moves up to 31002.
  expect(versions()).toEqual(['31007 "3.10.2"', '31002 3.10.2 31002 3.10.2'])
})
