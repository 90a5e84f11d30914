/*
 * Answers questions about a person's wallet and guards the change of its PIN. personOf decides
 * whether the caller may act on the account, and without a person a handler answers 403. The state
 * sits on the person: pin, questions, and answered, the questions solved in the current round. A
 * reset runs in order: getWalletQues empties answered, validateWalletAns fills it one question at
 * a time, and mayReset then lets resetWalletPwd or walletOptFlag through.
 */
import { rounded } from '../../src/rules/money.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'
import type { Person } from '../town/people.ts'

/** What people may choose as security questions, one from each list. */
const questionSets = [
  {
    firstQuesSet: [
      'What was the name of your first school?',
      'What was the name of your first pet?',
      'Who was your favourite teacher?',
    ],
    secondQuesSet: ['In which town were you born?', 'Where did your parents meet?', 'On which street did you grow up?'],
    thirdQuesSet: ['What is your favourite dish?', 'What was your first job?', 'What was the name of your first boat?'],
  },
]

/** The wallet's PIN and security questions, and the person's record that every payment checks. */
export function walletRoutes({ town, main }: Server) {
  main.get('/mobileappext/endUser/:endUserId/mobile', (c) => {
    const person = personOf(town, c)
    if (person) {
      const own = town.accounts.filter(({ endUserId }) => endUserId === person.user.id)
      // The amount is worked out from all accounts of the person on each call, and is 0 when there
      // are none. Accounts of 1.25 and 2.50 give 3.75.
      return c.json({ ...person.user, sandDollarsAmt: rounded(own.reduce((sum, { balance }) => sum + balance, 0)) })
    }
    // of others a user learns the name
    const other = ownerOf(town, c) && town.people.find(({ user }) => user.id === c.req.param('endUserId'))
    return other ? c.json({ endUserName: other.user.endUserName }) : refuse(c, 'Not your account.', 403)
  })

  main.get('/mobileappext/endUserCredits/:endUserId', (c) => {
    const person = personOf(town, c)
    return person ? c.json({ data: [person.balance] }) : refuse(c, 'Not your account.', 403)
  })
  main.get('/mobileappext/restrictedWalletStatus/endUserId/:endUserId', (c) => {
    const person = personOf(town, c)
    const message = person?.restricted ? 'Your credits can be spent at certain merchants only.' : ''
    return person ? c.json({ data: [!!person.restricted], message }) : refuse(c, 'Not your account.', 403)
  })

  main.get('/mobileappext/wallet/questions', (c) => c.json(questionSets))
  main.post('/mobileappext/wallet/:endUserId/wallets', async (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your account.', 403)
    // walletPwdReq is true while a PIN has yet to be set. Without this check, this route would
    // replace an existing PIN and skip the security questions.
    if (!person.user.walletPwdReq) return refuse(c, 'Your wallet has a PIN already.', 409)
    const { setwallet, qnsAns } = await c.req.json<{ setwallet: string; qnsAns: [Record<string, string>] }>()
    // The client sends one object that maps each question to its answer; here every pair becomes
    // an entry of its own.
    const questions = Object.entries(qnsAns[0]).map(([question, answer]) => ({ question, answer }))
    if (!setwallet || !questions.length) return refuse(c, 'Something is missing.')
    Object.assign(person, { pin: setwallet, questions, answered: [] })
    // From now on a second attempt to set a PIN ends in the 409 above.
    person.user.walletPwdReq = false
    return c.body(null, 204)
  })
  main.get('/mobileappext/wallet/:endUserId/checkWalletPwd/:pin', (c) => {
    const person = personOf(town, c)
    // A wrong PIN is a normal reply of false; the 403 is for callers without a right to the
    // account.
    return person ? c.json(person.pin === c.req.param('pin')) : refuse(c, 'Not your account.', 403)
  })

  // a forgotten PIN: only who has answered every question may choose another
  main.get('/mobileappext/wallet/:endUserId/getWalletQues', (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your account.', 403)
    // Asking for the questions starts a new round, so answers given before no longer count.
    person.answered = []
    // The questions go out as keys with blank values, in the shape in which the answers come back,
    // so the stored answers are not revealed.
    return c.json({
      qnsAns: [Object.fromEntries(person.questions.map(({ question }) => [question, '']))],
      walletPinStatus: !!person.walletPinStatus,
    })
  })
  main.post('/mobileappext/wallet/:endUserId/validateWalletAns', async (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your account.', 403)
    const { qnsAns } = await c.req.json<{ qnsAns: [Record<string, string>] }>()
    // Only the first pair of the object is looked at, so each question needs a call of its own.
    const [asked = '', given] = Object.entries(qnsAns[0])[0] ?? []
    const right = person.questions.some(({ question, answer }) => question === asked && answer === given)
    // A wrong answer leaves earlier right ones standing. Answering the same question twice adds it
    // twice, which does no harm because mayReset only asks whether it is included.
    if (right) person.answered = [...(person.answered ?? []), asked]
    return c.json(right)
  })
  // The length check matters because every() is true for an empty list, which would let somebody
  // without questions through. With questions A and B, answered [A, A] is not enough, but [A, B]
  // is.
  const mayReset = ({ questions, answered = [] }: Person) =>
    questions.length > 0 && questions.every(({ question }) => answered.includes(question))
  main.put('/mobileappext/wallet/:endUserId/resetWalletPwd/:pin', (c) => {
    const person = personOf(town, c)
    if (!person || !mayReset(person)) return refuse(c, 'Please answer your security questions first.', 403)
    // Emptying answered uses up the round: another reset needs all the answers again.
    Object.assign(person, { pin: c.req.param('pin'), answered: [] })
    return c.body(null, 204)
  })
  main.put('/mobileappext/wallet/walletStatus', async (c) => {
    const { endUserId, walletPinStatus } = await c.req.json<{ endUserId: string; walletPinStatus: boolean }>()
    // The path holds no user id here, so the one from the body is handed to personOf.
    const person = personOf(town, c, endUserId)
    if (!person) return refuse(c, 'Not your account.', 403)
    person.walletPinStatus = walletPinStatus
    return c.body(null, 204)
  })
  main.put('/mobileappext/wallet/walletOptFlag', async (c) => {
    const { endUserId, walletPwdReq } = await c.req.json<{ endUserId: string; walletPwdReq: boolean }>()
    const person = personOf(town, c, endUserId)
    if (!person || !mayReset(person)) return refuse(c, 'Please answer your security questions first.', 403)
    // Setting the flag to true makes the route that sets a first PIN available again.
    person.user.walletPwdReq = walletPwdReq
    return c.body(null, 204)
  })
}
