import type { BackRule } from '../../shell/back'
import { context } from '../../shell/context'
import { goHome } from '../../shell/home'

declare module '../../shell/context' {
  interface AppContext {
    /** True while the countdown of the registration code runs */
    TimerOn: boolean
  }
}

export const accountBack: BackRule[] = [{ on: ['otp'], act: () => (context.TimerOn === true ? undefined : goHome()) }]
