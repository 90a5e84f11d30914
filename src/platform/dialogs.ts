import type { DialogOptions } from 'vant'
import { keepFocus } from './focus'
import { asText } from './markup'
import { onPhone } from './native'

export interface AlertOptions {
  title?: string
  button?: string
}
export interface ConfirmOptions {
  title?: string
  ok?: string
  cancel?: string
}

/**
 * The phone's own dialogs, one after the other; in a browser the page draws them. They show plain text, so markup of
 * the server is turned into text.
 */
export const nativeDialogs = {
  async alert(message: string, { title = 'Alert', button = 'OK' }: AlertOptions = {}): Promise<void> {
    if (onPhone) {
      const { Dialog } = await import('@capacitor/dialog')
      return Dialog.alert({ title, message: asText(message), buttonTitle: button })
    }
    await drawn({ title, message: asText(message), confirmButtonText: button })
  },
  async confirm(
    message: string,
    { title = 'Confirm', ok = 'OK', cancel = 'Cancel' }: ConfirmOptions = {},
  ): Promise<boolean> {
    if (onPhone) {
      const { Dialog } = await import('@capacitor/dialog')
      return (await Dialog.confirm({ title, message: asText(message), okButtonTitle: ok, cancelButtonTitle: cancel }))
        .value
    }
    return drawn({
      title,
      message: asText(message),
      confirmButtonText: ok,
      showCancelButton: true,
      cancelButtonText: cancel,
    })
  },
}

let last: Promise<unknown> = Promise.resolve()
let dismiss: (() => void) | undefined

/** Answers the dialog that the page has drawn like its last button, as a phone does. False when none is open. */
export function backOnDrawn() {
  dismiss?.()
  return !!dismiss
}

/** Vant shows one dialog at a time and forgets the one before, so each waits for its turn. */
function drawn(options: DialogOptions & { message: string }): Promise<boolean> {
  const answer = last.then(async () => {
    const vant = await Promise.all([import('vant/es/dialog'), import('vant/es/dialog/style/index')]).catch(() => {})
    // without a network they may be missing, and the browser's own dialog takes their place
    if (!vant) return globalThis.confirm(options.message)
    const [{ closeDialog, showConfirmDialog }] = vant
    const returnFocus = keepFocus()
    return new Promise<boolean>((resolve) => {
      dismiss = () => {
        closeDialog()
        resolve(false)
      }
      // Vant gives a dialog no name that a screen reader finds
      const named = { ...options, 'aria-label': options.title }
      // a dialog that a step through the history closed would never be answered, and hold up all that follow
      showConfirmDialog({ showCancelButton: false, closeOnPopstate: false, ...named }).then(
        () => resolve(true),
        () => resolve(false),
      )
    }).finally(() => {
      dismiss = undefined
      returnFocus()
    })
  })
  last = answer.catch(() => {})
  return answer
}
