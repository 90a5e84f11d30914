import { registerService } from '../services/registerservice'
import { context } from './context'
import { recent } from './recent'

declare module './context' {
  interface AppContext {
    /** Pictures of the start screen */
    sliderimagess: { filePath: string }[]
  }
}

const askSliders = recent(registerService.dynamicsliders)

/** Loads the pictures of the start screen. Called as the app starts, so that they are there when that screen opens. */
export async function loadSliders() {
  context.sliderimagess = await askSliders()
}
