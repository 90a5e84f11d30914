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

/** The start of the app asks for them, and the start screen shows what comes of that. */
export async function loadSliders() {
  context.sliderimagess = await askSliders()
}
