import { markRaw, readonly, ref, shallowReactive, type Component } from 'vue'
import { nativeDialogs, type AlertOptions, type ConfirmOptions } from '../platform/dialogs'
import { preferences } from './preferences'

declare module './preferences' {
  interface Preferences {
    /** "Clicking" while a modal dialog is open */
    ChannelEmail: string
    /** "Clicking" while a dialog about missing credits is open */
    Nocredits: string
  }
}

const native = ref(0)
/** How many of the phone's own dialogs are open. */
export const nativeOpen = readonly(native)
async function counted<T>(answer: Promise<T>): Promise<T> {
  native.value++
  try {
    return await answer
  } finally {
    native.value--
  }
}

/** The phone's own dialogs: they set no marker, and back answers them like their last button. */
export const alert = (message: string, options?: AlertOptions) => counted(nativeDialogs.alert(message, options))
export const confirm = (message: string, options?: ConfirmOptions) => counted(nativeDialogs.confirm(message, options))

export interface ModalOptions {
  /** The key that says "Clicking" while this or another dialog that uses it is open */
  marker?: 'ChannelEmail' | 'Nocredits'
  /** The dialog stays when the screen changes beneath it */
  stays?: boolean
  /** A tap beside the dialog does not close it */
  firm?: boolean
  /** Back works as on the screen beneath */
  light?: boolean
}

/** A text, which may hold markup of the server, with its buttons; the last one is the way out. */
export interface MessageDialog {
  title?: string
  html: string
  /** Address of a picture above the text */
  picture?: string
  buttons?: string[]
  /** The first button takes something away for good, so the next one is the main one */
  danger?: boolean
}

export interface OpenDialog {
  readonly id: number
  /** The content: a component that gets `props` and calls `close`, or a plain message */
  readonly component?: Component
  readonly props: object
  readonly message?: MessageDialog
  readonly options: ModalOptions
  /** Has a red border, since a press of the back button has left it open */
  outlined: boolean
  /** Closes the dialog with an answer; without one it counts as dismissed. */
  close(answer?: unknown): void
}

/** The dialogs on show, the latest last. */
export const openDialogs = shallowReactive<OpenDialog[]>([])
let opened = 0

/** Returns a function that tells whether a dialog that has opened since this call waits for the user. */
export function dialogsFromNow() {
  const before = opened
  return () => native.value > 0 || openDialogs.some(({ id }) => id > before)
}

function show<T>(content: Pick<OpenDialog, 'component' | 'props' | 'message'>, options: ModalOptions) {
  const { marker } = options
  return new Promise<T | undefined>((resolve) => {
    const dialog: OpenDialog = shallowReactive({
      ...content,
      id: ++opened,
      options,
      outlined: false,
      close(answer?: unknown) {
        if (remove(dialog)) resolve(answer as T | undefined)
      },
    })
    if (marker) preferences[marker] = 'Clicking'
    openDialogs.push(dialog)
  })
}

function remove(dialog: OpenDialog) {
  const place = openDialogs.indexOf(dialog)
  if (place < 0) return false
  openDialogs.splice(place, 1)
  const { marker } = dialog.options
  if (marker && !openDialogs.some((other) => other.options.marker === marker)) preferences[marker] = ''
  return true
}

/**
 * Opens a dialog with a content of its own and resolves with what that content hands to its `close` event; undefined
 * when it was dismissed.
 */
export const openModal = <T>(component: Component, props: object = {}, options: ModalOptions = {}) =>
  show<T>({ component: markRaw(component), props }, { marker: 'ChannelEmail', ...options })

/** Like `openModal`, for a list of choices or another picker: it sets no marker, and back closes it on every screen. */
export const openPicker = <T>(component: Component, props: object = {}, options: Omit<ModalOptions, 'marker'> = {}) =>
  show<T>({ component: markRaw(component), props }, options)

/** Opens a message and resolves with the text of the button that was pressed; undefined when it was dismissed. */
export const openMessage = (message: MessageDialog, options: ModalOptions = {}) =>
  show<string>({ message, props: {} }, { marker: 'ChannelEmail', ...options })

/** Asks whether to cancel an order or a payment. Resolves with the answer, or undefined when it was dismissed. */
export async function confirmCancel(what: 'order' | 'payment', html: string) {
  const cancels = `Cancel ${what}`
  const answer = await openMessage({ html, buttons: [cancels, `Keep ${what}`], danger: true }, { firm: true })
  return answer === undefined ? undefined : answer === cancels
}

/** Dismisses every open dialog that does not have the option `stays`. */
export function dismissDialogs() {
  for (const dialog of openDialogs.toReversed()) if (!dialog.options.stays) dialog.close()
}

/** Removes the dialogs of a screen that has closed. Their promises stay open, so nothing of that screen goes on. */
export function dropDialogs() {
  for (const dialog of openDialogs.toReversed()) if (!dialog.options.stays) remove(dialog)
}

/** The picker that lies over everything else. */
export function pickerOnTop() {
  const top = openDialogs.at(-1)
  return top?.options.marker || top?.options.light ? undefined : top
}

/** What a press of the back button does to the dialog on top. */
export function backOnDialog(dismisses: boolean) {
  const top = openDialogs.at(-1)
  if (dismisses) top?.close()
  else if (top) top.outlined = true
}
