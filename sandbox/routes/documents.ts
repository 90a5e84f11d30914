/*
 * Takes in identity documents and shows them to their owner. POST files a first set and is refused
 * once there is one, while PUT merges a new form into the existing set. Both go through
 * fileDocuments, which stores the pictures by way of keepPicture, and then through pending, which
 * puts the person back to waiting for a decision.
 */
import type { KycForm } from '../../src/services/registerservice.ts'
import { personOf, refuse, type Server } from '../access.ts'
import { none, noSupplement, type Documents } from '../town/documents.ts'
import type { Person } from '../town/people.ts'
import { newId, type Town } from '../town/town.ts'

/** What a person is told before documents that were looked at already are handed in once more. */
const notices: Record<string, string> = {
  approved: 'Your documents are approved. If you change them they will be reviewed again. Do you want to go on?',
  onhold: 'Your documents are on hold until our customer service has called you. Do you want to change them?',
  fraud: 'Your documents were refused. Do you want to hand in others?',
}

/** Keeps a picture that came as text inside a body, and says where it can be had. */
export function keepPicture(town: Town, sent: unknown) {
  // Accepts only an image data URL whose type consists of word characters, so image/png passes and
  // image/svg+xml does not. Anything else, null and undefined included, leaves base64 undefined,
  // and the caller falls back on the earlier picture.
  const [, base64] = /^data:image\/\w+;base64,(.+)$/.exec(String(sent)) ?? []
  if (!base64) return undefined
  const id = newId('p')
  // The text is stored as it came, still in base64, under the id that the returned path ends with.
  town.uploads.set(id, base64)
  return { filePath: `pictures/uploads/${id}` }
}

/** Takes over what was handed in; a picture that did not come along stays as it was. */
function fileDocuments(town: Town, endUserId: string, form: KycForm, before?: Documents): Documents {
  // The pictures are taken out because they are stored separately, and kycStatus so that a form
  // cannot bring its own status into the set.
  const { documentImage, kycSelfieImg, supDocumentImage, supSelfieImg: _, kycStatus: __, ...texts } = form
  // Null and undefined are dropped, since they would overwrite the earlier values when given is
  // spread over before. An empty string stays and does replace the old text.
  const given = Object.fromEntries(Object.entries(texts).filter(([, value]) => value != null))
  return {
    ...(before ?? ({ id: newId('i'), ...noSupplement } as Documents)),
    ...given,
    endUserId,
    kycImage: keepPicture(town, documentImage) ?? before?.kycImage ?? none,
    kycSelfieImage: keepPicture(town, kycSelfieImg) ?? before?.kycSelfieImage ?? none,
    supplementalDocumentImg: keepPicture(town, supDocumentImage) ?? before?.supplementalDocumentImg ?? none,
  }
}

/** Identity documents, of which the server keeps one set for each person. */
export function documentRoutes({ town, main }: Server) {
  const ofPerson = ({ user }: Person) => town.documents.filter(({ endUserId }) => endUserId === user.id)
  const pending = ({ user }: Person, { supdocumentType, supDocumentImage }: KycForm) => {
    user.kycStatus = 'pending'
    // The supplemental status changes only if the form brings such a type or picture; otherwise it
    // keeps its last value.
    if (supdocumentType || supDocumentImage) user.supplementalStatus = 'pending'
  }

  main.get('/mobileApp/kycTransactions/kycDocumentType', (c) =>
    c.json(['Passport', "Driver's licence", 'National Insurance card', "Voter's card"]),
  )
  main.get('/mobileApp/supplemental/supplementalDocType', (c) => c.json(['Utility bill', 'Bank statement', 'others']))

  main.get('/mobileApp/endUser/kycInformation/:endUserId', (c) => {
    const owner = personOf(town, c)
    return owner ? c.json({ data: ofPerson(owner) }) : refuse(c, 'Not your account.', 403)
  })
  main.get('/mobileApp/supplementalInformation/:endUserId', (c) => {
    const owner = personOf(town, c)
    if (!owner) return refuse(c, 'Not your account.', 403)
    return c.json({
      data: ofPerson(owner).filter((filed) => filed.supdocumentType || filed.supplementalDocumentImg.filePath),
    })
  })
  main.get('/mobileappext/endUser/kycInformation/:endUserId/:status', (c) => {
    const type = c.req.param('status')
    // A status without a notice, such as pending, gets an empty message.
    return c.json({ type, message: notices[type] ?? '' })
  })

  main.post('/mobileApp/endUser/kycInformation', async (c) => {
    const form = await c.req.json<KycForm>()
    const owner = personOf(town, c, String(form.endUserId))
    if (!owner) return refuse(c, 'Not your account.', 403)
    if (ofPerson(owner).length) return refuse(c, 'You have handed in your documents already.', 409)
    const filed = fileDocuments(town, owner.user.id, form)
    // Tested before the push and before pending, so a form without this picture adds no set and
    // leaves the person's status alone.
    if (!filed.kycImage.filePath) return refuse(c, 'The picture of the document is missing.')
    town.documents.push(filed)
    pending(owner, form)
    return c.json({ message: 'Thank you. We will look at your documents soon.' })
  })
  main.put('/mobileappext/endUser/:endUserId/endUserKYCUpdate', async (c) => {
    const form = await c.req.json<KycForm>()
    const owner = personOf(town, c)
    // A person who was not found and a person without documents both leave this falsy and get the
    // same 404.
    const filed = owner && ofPerson(owner)[0]
    if (!filed) return refuse(c, 'There are no documents to change.', 404)
    // The merged set is a new object and takes the place of the old one in the list. indexOf works
    // here because filter returns the stored objects themselves.
    town.documents[town.documents.indexOf(filed)] = fileDocuments(town, owner.user.id, form, filed)
    pending(owner, form)
    return c.json({ message: 'Thank you. We will look at your documents again.' })
  })
}
