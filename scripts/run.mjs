// The project's commands. Node alone is needed: what else is missing is installed first.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, statSync } from 'node:fs'
import { createServer } from 'node:net'
import { delimiter, join } from 'node:path'
import { completePhoneProjects, stopAtOldProject, tellWhatIsMissing } from './phoneprojects.mjs'

function stop(reason) {
  console.error(reason)
  process.exit(1)
}

const [major, minor] = process.versions.node.split('.').map(Number)
/**
 * Takes the numbers out of the range in package.json: ">=22.12" would give [22, 12]. Node 22.5
 * would then stop here, while 23.0 passes, since the minor number matters only when the major ones
 * are equal.
 */
const needed = JSON.parse(readFileSync('package.json', 'utf8')).engines.node.match(/\d+/g).map(Number)
if (major < needed[0] || (major === needed[0] && minor < needed[1]))
  stop(`This is Node ${process.versions.node}: ${needed.join('.')} or later is needed.`)

// the sandbox and the walks read their settings from the environment, which comes first
if (existsSync('.env.local')) process.loadEnvFile('.env.local')

function run(command, ...options) {
  // Windows needs a shell to find npm and npx, which are command scripts there. The status is null
  // if the command could not start or was killed, and that counts as a failure too.
  const { status } = spawnSync(command, options, { stdio: 'inherit', shell: process.platform === 'win32' })
  return status === 0
}
const must = (...command) => run(...command) || process.exit(1)

function install() {
  const installed = 'node_modules/.package-lock.json'
  // npm writes this hidden lock file when it installs. If it is at least as new as
  // package-lock.json, the installed packages are taken to be current.
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs) return
  console.log('installing what is missing …')
  must('npm', 'ci', '--no-audit', '--no-fund', '--loglevel=error')
}

function chromium() {
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']
  const folders = (process.env.PATH ?? '').split(delimiter)
  // An empty CHROMIUM counts as not set. Otherwise the first match wins, by the order of the
  // folders in PATH and then by that of the names; without a match the result is undefined.
  return process.env.CHROMIUM || folders.flatMap((folder) => names.map((name) => join(folder, name))).find(existsSync)
}

/** Whether the walks can have their port */
const isFree = (port) =>
  new Promise((resolve) => {
    const server = createServer()
    server.once('error', () => resolve(false))
    // Resolves only after the trial server has closed, so that the port is free again for the
    // walks.
    server.listen(port, 'localhost', () => server.close(() => resolve(true)))
  })

/** The phone framework's own command, which needs a newer Node than the app. */
const NODE_FOR_PHONES = 22
function framework(...options) {
  const command = ['node', 'node_modules/@capacitor/cli/bin/capacitor', ...options]
  if (major >= NODE_FOR_PHONES) return must(...command)
  console.log(`This is Node ${process.versions.node}: "${options.join(' ')}" runs with Node 24, which npx fetches.`)
  must('npx', '--yes', '--package=node@24', '--', ...command)
}

const commands = {
  start() {
    install()
    must('npx', 'vite', ...process.argv.slice(3))
  },

  async test() {
    // Set in this process's environment because the steps started below inherit it.
    process.env.CHROMIUM = chromium() ?? ''
    if (!process.env.CHROMIUM)
      stop('No Chromium found: install it (Debian: apt-get install chromium) or name it in CHROMIUM.')
    const port = process.env.WALK_PORT ?? 4199
    if (!(await isFree(port))) stop(`Port ${port} is taken: name another one for the walks in WALK_PORT.`)
    install()
    // The filter keeps the steps that fail and goes on after each, so one run reports all
    // failures. If lint and walk fail, the last line reads "failed: lint, walk".
    const failed = ['check', 'lint', 'unit', 'build', 'walk'].filter((step) => {
      console.log(`\n${step} …`)
      return !run('npm', 'run', '--silent', step)
    })
    if (failed.length) stop(`failed: ${failed.join(', ')}`)
  },

  async phone() {
    // Comes first, so that an old project ends the command before anything is installed or built.
    stopAtOldProject()
    install()
    must('npm', 'run', '--silent', 'build')
    // not every plug-in comes as a Swift package
    const options = { android: [], ios: ['--packagemanager', 'CocoaPods'] }
    // A platform whose folder exists is synced, and one without a folder is created.
    for (const [platform, adding] of Object.entries(options))
      framework(...(existsSync(platform) ? ['sync', platform] : ['add', platform, ...adding]))
    // Needs the project folders that the loop has just created or synced, since it edits files
    // inside them.
    completePhoneProjects()
    await tellWhatIsMissing()
  },
}
await commands[process.argv[2]]()
