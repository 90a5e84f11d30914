import { reactive } from 'vue'

/**
 * What all screens share while the app runs. Each field is declared beside the code that owns it:
 * `declare module './context' { interface AppContext { … } }`.
 */
export interface AppContext {}

export const context = reactive({}) as Partial<AppContext>
