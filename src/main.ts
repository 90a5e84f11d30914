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
import { lostPayments } from './shell/sent'
import { registerPrompt } from './shell/registerprompt'
import { deviceReady } from './shell/startup'
import './ui/theme.css'

// the components' own words
Locale.use('en-US', english)
installBackRules(backRules)
pressByKey()
// every start begins anew, also where a browser would reopen the last address; its place among the others stays
history.replaceState(history.state && { ...history.state, current: '/' }, '', '#/')
const app = createApp(App)
// without it the framework stops the whole app for one error, while that is being developed
app.config.errorHandler = (error) => log.error('the frame has failed', error)
app.use(installStates(states, createWebHashHistory(), registerPrompt))
app.mount('#app')
// nothing may wait here: the first screen lies in the same file, and opens once that has run
void loadPreferences()
  .then(deviceReady)
  .then(async () => {
    const lost = await lostPayments()
    if (lost.length) await (await import('./ui/lostpayments')).tellLost(lost)
  })
