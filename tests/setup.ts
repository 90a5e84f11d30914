import { beforeEach, vi } from 'vitest'

// no test reaches a real server; `openTown` puts the sandbox in this place
beforeEach(() => {
  vi.stubGlobal('fetch', () => Promise.reject(new Error('no town is open')))
})
