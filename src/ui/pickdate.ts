import { openPicker } from '../shell/dialogs'
import DateWheel from './DateWheel.vue'

/** Lets a day be chosen between two others, on a wheel that opens at `initial`; none when the user cancels. */
export const pickDate = (title: string, from: Date, to: Date, initial = new Date()) =>
  openPicker<Date>(DateWheel, { title, from, to, initial })
