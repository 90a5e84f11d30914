import { computed, reactive, watch } from 'vue'
import { aboutService } from '../../services/aboutservice'
import { walletservice } from '../../services/walletservice'
import { alert, openMessage } from '../../shell/dialogs'
import { failureText, isRefusal, refusalText, serverWords, uncertain } from '../../shell/failures'
import { current, goByName, paramsOf, setTitle } from '../../shell/go'
import { log } from '../../shell/log'
import { preferences } from '../../shell/preferences'
import { busyWhile, once, pause, whileOpen } from '../../shell/screen'
import { refreshToken, refreshUser, replaceUser, user } from '../../shell/session'
import type { Payment } from '../../shell/states'
import { letPaymentThrough, walletOpen } from '../../shell/walletgate'
import { fieldErrors } from '../../ui/fielderrors'

/** What differs between the PIN screens before payments and before campaigns. */
interface Gate {
  /** The screen that opens after the PIN, unless another one asked for it */
  leadsTo: 'mainwallet' | 'campaigns'
  created: string
  /** Waits for the server's record of the user before it shows anything */
  asksFirst?: true
  /** Notes on the screen, without a dialog, that a PIN or an answer could not be checked */
  quiet?: true
  /** A wrong answer ends the questions, whatever the user chooses then */
  oneTry?: true
}
const gates: Record<'wallet' | 'passwordcampaigns', Gate> = {
  wallet: {
    leadsTo: 'mainwallet',
    created: 'Your wallet PIN is created successfully',
  },
  passwordcampaigns: {
    leadsTo: 'campaigns',
    created: 'Your Wallet PIN is created Successfully',
    asksFirst: true,
    quiet: true,
    oneTry: true,
  },
}

const headings = {
  createpassword: 'Create Wallet PIN',
  loginpage: 'Enter Wallet PIN',
  questions: 'Forgot Wallet PIN',
  resetpassword: 'Reset Wallet PIN',
}
type Panel = keyof typeof headings

const wrongPin = 'Please enter the correct PIN'
const perhapsNew = 'Your wallet has a PIN. If you have just chosen a new one, it may hold already.'
const success = { title: 'Success ', button: 'OK' }

/** After a reset, the payment that asked for the PIN goes on without it, but these ask for the new one. */
const askAgain: Payment[] = ['CreditsTransfer', 'mainwallet']

/** How long to wait before the record is asked for once more, in milliseconds */
const RECORD_PAUSE = 3000

/** A PIN may be any text that can stand as one piece of an address. */
const canBePin = (text: string) => !['', '.', '..'].includes(text)

interface Question {
  choices: string[]
  question: string
  answer: string
}
const missingAnswers = (questions: Question[]) =>
  Object.fromEntries(
    questions.flatMap(({ question, answer }, place) => [
      [`question ${place}`, question ? '' : 'Please choose a question'],
      [`answer ${place}`, answer ? '' : 'Please enter the answer'],
    ]),
  )

/**
 * The PIN screen before every payment and the wallet: has a PIN created, asks for it, or lets a user who forgot it
 * answer the security questions and choose another. Then it leads on to what it stands before.
 */
export function pin() {
  const gate = gates[current.name === 'passwordcampaigns' ? 'passwordcampaigns' : 'wallet']
  const { type } = paramsOf('wallet')
  const id = user()?.id
  const here = whileOpen()
  const busy = busyWhile()

  const form = reactive({
    PasswordDiv: undefined as Panel | undefined,
    Checkpwd: '',
    password: '',
    passwordConfirmation: '',
    /** Three lists of questions; one is chosen from each */
    questions: [] as Question[],
    /** The questions that were chosen when the PIN was created, and how many of them are answered */
    questionsarray: [] as string[],
    answered: 0,
    enteredanswer: '',
    /** Why the latest request failed */
    problem: '',
    /** Loads again what the panel could not load */
    again: undefined as (() => unknown) | undefined,
  })
  const { errors, check, clear } = fieldErrors((): Record<string, string> => {
    if (form.PasswordDiv === 'loginpage') return { Checkpwd: form.Checkpwd ? '' : 'Please enter your PIN' }
    if (form.PasswordDiv === 'questions') return { answer: form.enteredanswer ? '' : 'Please enter the answer' }
    return {
      password: canBePin(form.password) ? '' : form.password ? 'Please choose another PIN' : 'Please enter a PIN',
      passwordConfirmation: form.passwordConfirmation === form.password ? '' : 'The two PINs differ',
      ...(form.PasswordDiv === 'createpassword' && missingAnswers(form.questions)),
    }
  })

  function show(panel: Panel) {
    Object.assign(form, { PasswordDiv: panel, problem: '', password: '', passwordConfirmation: '' })
    clear()
    setTitle(headings[panel])
  }

  /** Says whether a request succeeded, and shows why one failed. */
  async function worked(request: Promise<unknown>, failed?: (error: unknown) => unknown) {
    form.problem = ''
    try {
      await busy.during(request)
      return true
    } catch (error) {
      form.problem = failureText(error)
      void failed?.(error)
      return false
    }
  }

  /** Waits for data that a panel needs; after a failure the panel offers another try. */
  async function arrived(request: Promise<unknown>, again: () => unknown) {
    form.again = undefined
    const success = await here(worked(request))
    if (!success) form.again = again
    return success
  }

  /** Has the server judge a PIN or an answer. Only yes and no count; after anything else the user may try again. */
  async function judged(request: Promise<boolean>, failure: string) {
    form.problem = ''
    try {
      const reply: unknown = await here(busy.during(request))
      if (typeof reply === 'boolean') return reply
      throw new Error('neither yes nor no')
    } catch (error) {
      if (gate.quiet) form.problem = failureText(error)
      else await alert(refusalText(error, failure))
      return undefined
    }
  }

  /** Opens the screen that the PIN was asked for, with its parameters. If that fails, the PIN can be entered again. */
  async function leadOn() {
    const { asked } = current
    const payment = (asked && type) ?? gate.leadsTo
    if (!walletOpen() && !askAgain.includes(payment))
      // a scanned code leads to the payment form of its company
      letPaymentThrough(payment, ...(payment === 'ScanandPayglobal' ? (['ScanandPay'] as const) : []))
    // Scan and Pay has a title of its own, which replaces the channel's name
    const title = payment === 'ScanandPay' && { name: 'Scan and Pay' }
    // it takes the place of the PIN screen, so that back leads past it
    const opening = goByName(asked?.name ?? gate.leadsTo, { ...asked?.params, ...title }, { replace: true })
    if (!(await here(opening))) show('loginpage')
  }

  // --- a new PIN with its questions

  function askForIt(words?: string) {
    show('loginpage')
    form.problem = words ? uncertain(words, perhapsNew) : perhapsNew
  }

  /**
   * After a failure that leaves open what was done, finds out from the user's record whether the wallet has a PIN; it is
   * asked for if one was `chosen`.
   */
  async function findOut(error: unknown, chosen = true) {
    const panel = form.PasswordDiv
    while (
      !(await here(
        refreshUser().then(
          () => true,
          () => false,
        ),
      ))
    )
      await here(pause(RECORD_PAUSE))
    if (form.PasswordDiv !== panel || busy.on) return
    if (user()?.walletPwdReq !== true) return chosen && askForIt(serverWords(error))
    if (panel === 'resetpassword') await create()
  }

  // the PIN may have been created by an earlier visit to this screen; one that this visit sends is left to `submit`
  watch(
    () => user()?.walletPwdReq,
    (missing) => missing !== true && form.PasswordDiv === 'createpassword' && !submit.busy && askForIt(),
    { flush: 'sync' },
  )

  /** Notes in the user's record what the server knows already, for a PIN screen that opens before the next refresh. */
  function pinIsMissing(walletPwdReq: boolean) {
    if (user()?.id === id) replaceUser({ ...user(), walletPwdReq })
  }

  async function create() {
    show('createpassword')
    form.questions = [1, 2, 3].map(() => ({ choices: [], question: '', answer: '' }))
    const lists = walletservice.GetAllQuestions().then(([sets]) => {
      const { firstQuesSet, secondQuesSet, thirdQuesSet } = sets!
      for (const [place, choices] of [firstQuesSet, secondQuesSet, thirdQuesSet].entries())
        form.questions[place]!.choices = choices
    })
    await arrived(lists, create)
  }

  const submit = once(async () => {
    if (!check()) return
    const answers = Object.fromEntries(form.questions.map(({ question, answer }) => [question, answer]))
    const wallet = { setwallet: form.password, qnsAns: [answers] satisfies [object] }
    if (!(await worked(walletservice.PasswordDataService(id!, wallet), findOut))) return
    pinIsMissing(false)
    await here(alert(gate.created, success))
    show('loginpage')
  })

  // --- the PIN

  const login = once(async () => {
    if (!check()) return
    const right = canBePin(form.Checkpwd) && (await judged(walletservice.checkpwd(id!, form.Checkpwd), wrongPin))
    if (right === false) {
      await alert(wrongPin)
      form.Checkpwd = ''
    }
    if (!right) return
    preferences.STATUS = '1'
    await leadOn()
  })

  // --- a forgotten PIN

  const wrongAnswerText = aboutService.getAllTextData('WalletResetMessage').then(
    ({ alertMsg }) => alertMsg,
    () => 'This answer is not correct.',
  )

  async function reset() {
    show('questions')
    Object.assign(form, { answered: 0, enteredanswer: '' })
    const stored = walletservice.forgotpassword(id!).then(({ questions }) => (form.questionsarray = questions))
    await arrived(stored, reset)
  }

  async function wrongAnswer() {
    const html = await wrongAnswerText
    const choice = await here(openMessage({ html, buttons: ['OK', 'Cancel'] }, { firm: true }))
    if (choice !== 'OK' && !gate.oneTry) return
    const { name, params } = current.asked ?? current
    await goByName(name, params, { replace: true })
  }

  const forgotsubmit = once(async () => {
    const question = form.questionsarray[form.answered]!
    if (!check()) return alert('Please enter the answer')
    const answer = { qnsAns: [{ [question]: form.enteredanswer }] satisfies [object] }
    const right = await judged(walletservice.validateQuestions(id!, answer), 'You entered  wrong answer')
    if (right === false) return wrongAnswer()
    if (!right) return
    form.enteredanswer = ''
    form.answered++
    if (form.answered === form.questionsarray.length) show('resetpassword')
  })

  const resetpassword = once(async () => {
    if (!check()) return
    // a refusal has not changed the PIN
    const failed = (error: unknown) => isRefusal(error) || findOut(error)
    if (!(await worked(walletservice.ResetNewpassword(id!, form.password), failed))) return
    await here(alert('Your Wallet PIN has been changed', success))
    // the wallet stays closed, so the next payment asks for the new PIN
    await leadOn()
  })

  const createnewpassword = once(async () => {
    if (!(await worked(walletservice.Walletresetflag(id!, true), (error) => findOut(error, false)))) return
    pinIsMissing(true)
    await create()
  })

  // --- the first panel

  function decide() {
    if (user()?.walletPwdReq === true) return create()
    return walletOpen() ? leadOn() : show('loginpage')
  }

  const askFirst = async () => (await arrived(refreshUser(), askFirst)) && decide()

  if (gate.asksFirst) {
    void refreshToken()
    void askFirst()
  } else {
    if (id != null) {
      void decide()
      setTimeout(() => refreshUser().catch(() => log.error('the user record could not be refreshed')), 1000)
    }
    void refreshToken()
  }

  return reactive({
    form,
    visitor: id == null,
    question: computed(() => form.questionsarray[form.answered]),
    errors,
    busy,
    submit,
    login,
    reset,
    forgotsubmit,
    resetpassword,
    createnewpassword,
  })
}
