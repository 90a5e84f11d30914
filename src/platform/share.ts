import { nativeDialogs } from './dialogs'
import { onPhone } from './native'

interface ShareText {
  text: string
  subject?: string
}
interface App {
  /** The address with which the app opens on a phone, and the page that does its work in a browser */
  app: (text: string, subject: string) => string
  page?: (text: string) => string
  /** For an app that takes no text from others: the text is copied first, by a dialog's button with this label */
  pastes?: string
}

/** The apps to which a text can be handed directly */
const apps = {
  facebook: {
    app: () => 'fb://feed',
    page: () => 'https://www.facebook.com/',
    pastes: 'Click here to paste the text!',
  },
  whatsapp: { app: (text) => `whatsapp://send?text=${text}`, page: (text) => `https://wa.me/?text=${text}` },
  twitter: {
    app: (text) => `twitter://post?message=${text}`,
    page: (text) => `https://twitter.com/intent/tweet?text=${text}`,
  },
  linkedin: {
    app: (text) => `linkedin://shareArticle?mini=true&summary=${text}`,
    page: (text) => `https://www.linkedin.com/feed/?shareActive=true&text=${text}`,
  },
  email: { app: (text, subject) => `mailto:?subject=${subject}&body=${text}` },
  sms: { app: (text) => `sms:?&body=${text}` },
} satisfies Record<string, App>
export type SharingApp = keyof typeof apps

/** Copies a text; on a phone by the plug-in, which needs no tap just before it. Resolves with whether it worked. */
async function copy(text: string) {
  try {
    if (!onPhone) await navigator.clipboard.writeText(text)
    else await (await import('@capacitor/clipboard')).Clipboard.write({ string: text })
    return true
  } catch {
    return false
  }
}

async function launch(address: string, page: string | undefined) {
  if (!onPhone && page) {
    const opened = globalThis.open(page, '_blank')
    // the page must not reach the app's window
    if (opened) opened.opener = null
    return !!opened
  }
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return (await AppLauncher.openUrl({ url: address })).completed
}

export const share = {
  /** Offers a text to the user's other apps; a browser without such a choice copies it, ready to be pasted. */
  async text(text: string, subject?: string) {
    const { Share } = await import('@capacitor/share')
    // a user who closes the choice makes it fail, which is no error
    if ((await Share.canShare()).value) return void (await Share.share({ text, title: subject }).catch(() => {}))
    await nativeDialogs.alert(text, { title: (await copy(text)) ? 'Copied' : 'Share this text' })
  },

  /** Hands a text to one app. Resolves with whether that opened. */
  async to(name: SharingApp, { text, subject = '' }: ShareText) {
    const { app, page, pastes }: App = apps[name]
    if (pastes) {
      await nativeDialogs.alert(text, { button: pastes })
      await copy(text)
    }
    return launch(app(encodeURIComponent(text), encodeURIComponent(subject)), page?.(encodeURIComponent(text))).catch(
      () => false,
    )
  },
}
