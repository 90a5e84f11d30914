import { reactive } from 'vue'
import { loaded, whileOpen } from '../../shell/screen'
import { takeCompany, tillScreen } from './screen'

/** The company's code, which customers scan at the counter to pay it. */
export function owncode() {
  const { company } = tillScreen()
  const here = whileOpen()
  return reactive(loaded(() => takeCompany(company, here)))
}
