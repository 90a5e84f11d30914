import { createApp } from 'vue'
import { createWebHashHistory } from 'vue-router'
import { Locale } from 'vant/es/locale'
import english from 'vant/es/locale/lang/en-US'
import App from './App.vue'
import { backRules, states } from './areas'
import { pressByKey } from './platform/keyboard'
import { installBackRules } from './shell/back'
import { installStates } from './shell/go'
import { log } from './shell/log'
import { loadPreferences } from './shell/preferences'
import { offerRestarts } from './shell/restart'
import { lostPayments } from './shell/sent'
import { registerPrompt } from './shell/registerprompt'
import { deviceReady } from './shell/startup'
import './ui/theme.css'

// the texts that the components bring along
Locale.use('en-US', english)
installBackRules(backRules)
pressByKey()
offerRestarts()
// every start begins with the first screen, also where a browser reopens the last address; the entry in the browser's
// history keeps its position
history.replaceState(history.state && { ...history.state, current: '/' }, '', '#/')
const app = createApp(App)
// without a handler, one error stops the whole app during development
app.config.errorHandler = (error) => log.error('the frame has failed', error)
app.use(installStates(states, createWebHashHistory(), registerPrompt))
app.mount('#app')
// no `await` at this level: the first screen is built into the same file, and can open only once that has run
void loadPreferences()
  .then(deviceReady)
  .then(async () => {
    const lost = await lostPayments()
    if (lost.length) await (await import('./ui/lostpayments')).tellLost(lost)
  })
