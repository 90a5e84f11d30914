// The project's commands. Node alone is needed: what else is missing is installed first.
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { completePhoneProjects, tellWhatIsMissing } from './phoneprojects.mjs'

const env = { ...process.env, VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true' }

function run(command, ...options) {
  const { status } = spawnSync(command, options, { stdio: 'inherit', env, shell: process.platform === 'win32' })
  return status === 0
}
const must = (...command) => run(...command) || process.exit(1)

const installed = 'node_modules/.package-lock.json'
if (!existsSync(installed) || statSync(installed).mtimeMs < statSync('package-lock.json').mtimeMs) {
  console.log('installing what is missing …')
  must('npm', 'ci', '--no-audit', '--no-fund', '--loglevel=error')
}

function chromium() {
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']
  const folders = (process.env.PATH ?? '').split(delimiter)
  return env.CHROMIUM ?? folders.flatMap((folder) => names.map((name) => join(folder, name))).find(existsSync)
}

const commands = {
  start() {
    spawn('npx', ['vite', ...process.argv.slice(3)], { stdio: 'inherit', env, shell: process.platform === 'win32' })
  },

  test() {
    env.CHROMIUM = chromium()
    const steps = ['check', 'lint', 'unit', 'build', ...(env.CHROMIUM ? ['walk'] : [])]
    const failed = steps.filter((step) => !run('npm', 'run', '--silent', step))
    if (!env.CHROMIUM) {
      console.error('No Chromium found: install it (Debian: apt-get install chromium) or name it in CHROMIUM.')
      failed.push('walk')
    }
    if (failed.length) console.error(`failed: ${failed.join(', ')}`)
    process.exit(failed.length ? 1 : 0)
  },

  async phone() {
    must('npm', 'run', '--silent', 'build')
    for (const platform of ['android', 'ios']) must('npx', 'cap', existsSync(platform) ? 'sync' : 'add', platform)
    completePhoneProjects()
    await tellWhatIsMissing()
  },
}
commands[process.argv[2]]()
