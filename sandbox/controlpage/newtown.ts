/** Runs before the app: a new town does not know the people who had registered in the one before. */
const begun = document.querySelector<HTMLMetaElement>('meta[name=town]')!.content
const question =
  'The demo town has begun anew, since its code has changed, and does not know you any more. Go on as a new device?'

if (localStorage.getItem('town') !== begun) {
  if (localStorage.getItem('kelvora-protected.LOGGED_USER') && confirm(question)) localStorage.clear()
  localStorage.setItem('town', begun)
}

export {}
