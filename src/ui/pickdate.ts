import { openPicker } from '../shell/dialogs'
import DateWheel from './DateWheel.vue'

/** Lets a day be chosen between two others, from today on; none when the user cancels. */
export const pickDate = (title: string, from: Date, to: Date) => openPicker<Date>(DateWheel, { title, from, to })
