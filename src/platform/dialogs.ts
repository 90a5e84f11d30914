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

/** The phone's own dialogs, one after the other. A browser gets the same questions drawn by the page. */
export const nativeDialogs = {
  async alert(message: string, { title = 'Alert', button = 'OK' }: AlertOptions = {}): Promise<void> {
    if (onPhone) {
      const { Dialog } = await import('@capacitor/dialog')
      return Dialog.alert({ title, message, buttonTitle: button })
    }
    await drawn({ title, message, confirmButtonText: button })
  },
  async confirm(
    message: string,
    { title = 'Confirm', ok = 'OK', cancel = 'Cancel' }: ConfirmOptions = {},
  ): Promise<boolean> {
    if (onPhone) {
      const { Dialog } = await import('@capacitor/dialog')
      return (await Dialog.confirm({ title, message, okButtonTitle: ok, cancelButtonTitle: cancel })).value
    }
    return drawn({ title, message, confirmButtonText: ok, showCancelButton: true, cancelButtonText: cancel })
  },
}

let last: Promise<unknown> = Promise.resolve()

/** Vant shows one dialog at a time and forgets the one before, so each waits for its turn. */
function drawn(options: object): Promise<boolean> {
  const answer = last.then(async () => {
    const [{ showConfirmDialog }] = await Promise.all([import('vant/es/dialog'), import('vant/es/dialog/style/index')])
    return showConfirmDialog({ showCancelButton: false, ...options }).then(
      () => true,
      () => false,
    )
  })
  last = answer.catch(() => {})
  return answer
}
