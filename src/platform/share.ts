import { nativeDialogs } from './dialogs'

export const share = {
  /** Offers a text to the user's other apps; a browser without such a choice copies it, ready to be pasted. */
  async text(text: string) {
    const { Share } = await import('@capacitor/share')
    // what the user does with it is not followed up
    if ((await Share.canShare()).value) return void (await Share.share({ text }).catch(() => {}))
    const copied = await navigator.clipboard.writeText(text).then(
      () => true,
      () => false,
    )
    await nativeDialogs.alert(text, { title: copied ? 'Copied' : 'Share this text' })
  },
}
