import type { Plugin } from 'vite'

/** Stops a build for a real server that would pay accounts of the demo. */
export const neededSettings = (): Plugin => ({
  name: 'needed-settings',
  apply: 'build',
  buildStart() {
    const { env } = this.environment.config
    const missing = ['VITE_SAND_DOLLAR_DOMAIN', 'VITE_SAND_DOLLAR_NAME_DOMAIN'].filter((name) => !env[name])
    if (env.VITE_SERVER_HOST && missing.length)
      this.error(`a build for a real server also needs ${missing.join(' and ')}: see "Settings" in the README`)
  },
})
