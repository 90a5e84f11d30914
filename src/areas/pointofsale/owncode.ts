import { reactive } from 'vue'
import { preferences } from '../../shell/preferences'
import { loaded, whileOpen } from '../../shell/screen'
import { takeCompany, tillScreen } from './screen'

/** The company's code, which customers scan at the counter to pay it. */
export function owncode() {
  const { till, company } = tillScreen()
  const here = whileOpen()
  preferences[till.mark] = ''
  return reactive(loaded(() => takeCompany(company, here)))
}
