import { computed, onScopeDispose, reactive } from 'vue'
import { MakeOptions } from '../../DB_factories/options'
import { sameId, type Id } from '../../rules/ids'
import { readCharge } from '../../rules/money'
import type { AwardedCoupon } from '../../services/campaignservice'
import { walletservice } from '../../services/walletservice'
import { KRAPP } from '../../shell/constants'
import { context } from '../../shell/context'
import { alert, openMessage } from '../../shell/dialogs'
import { raise } from '../../shell/events'
import { isRefusal, serverWords, uncertain } from '../../shell/failures'
import { current, go, goBackTo, kept, setTitle } from '../../shell/go'
import { locateOnce, whereDeviceIs } from '../../shell/position'
import { preferences } from '../../shell/preferences'
import { busyWhile, once, whileOpen } from '../../shell/screen'
import { endUserId, refreshToken, user } from '../../shell/session'
import { tellSuspended } from '../../shell/suspension'
import { linkOf } from '../../ui/linkof'
import { kindOnShow, type Progress, type Question, type Texts } from './kinds'

declare module '../../shell/context' {
  interface AppContext {
    /**
     * For each question that was answered or skipped, whether it is settled. A list that was loaded before the answer
     * may still hold the question, and the user must not pay for it twice.
     */
    SettledQuestions: Map<string, Promise<boolean>>
  }
}

type CampaignStatus = 'NoCampaigns' | 'WelcomNote' | 'ShowQuestion' | 'ShowCoupon' | 'NoCredits' | 'CampaignCompleted'

/** A coupon that was won, and whether the server has put it among the user's. */
interface Won {
  coupon: AwardedCoupon
  record: () => Promise<boolean>
  recorded: Promise<boolean>
}

/** Waits until a coupon is recorded for the user, and sends it once more if that has failed. */
async function keep({ recorded, record }: Won) {
  if (!(await recorded) && !(await record())) await alert('Your coupon may not have been saved.')
}

const REFUSED = 'unable to process your request.'
const perhaps = (price: number) => `Your answer may have been counted${price ? ' and paid for' : ''} all the same.`

const succeeds = (call: Promise<unknown>) =>
  call.then(
    () => true,
    () => false,
  )

/** The price of an answer; visitors pay nothing. */
const priceOf = ({ questionCredits }: Progress) => (user() ? readCharge(questionCredits) : 0)

const keyOf = ({ questionId }: Question) => `${endUserId()} ${questionId}`

async function notSettled(questions: Question[]) {
  const gone = await Promise.all(questions.map((question) => context.SettledQuestions?.get(keyOf(question))))
  return questions.filter((_, place) => !gone[place])
}

/**
 * The questions that are left after an answer, and those that it skips. If it names a question that is not among the
 * later ones, the next one follows.
 */
function follow([question, ...later]: Question[], answer: string) {
  const branches = 'setting' in question! ? MakeOptions(question.setting) : []
  const branch = branches[question!.options.indexOf(answer)] || 'Next'
  const target = later.findIndex(({ questionId }) => sameId(questionId, branch))
  const skips = branch === 'End' ? later.length : Math.max(target, 0)
  return { branch, jumps: target >= 0, left: later.slice(skips), skipped: later.slice(0, skips) }
}

/** Asks the questions of a campaign or a survey one by one, and shows what the answers win. */
export function answering() {
  const kind = kindOnShow()
  const here = whileOpen()
  const busy = busyWhile()
  const ask = <T>(reply: Promise<T>) => here(busy.during(reply))
  const host = kind.keepsPosition && { position: whereDeviceIs() }
  // a user who comes back from a link was checked before
  const returned = current.steps !== 0
  /** Whether the questions had begun: a step back then leads to them, not to the start. */
  const view = kept('view', () => ({ started: false }))

  const screen = reactive({
    CampaignStatus: undefined as CampaignStatus | undefined,
    /** The text of every state but questions and coupons */
    message: '',
    /** What each answer costs */
    price: 0,
    questions: [] as Question[],
    CurrentQuestion: undefined as Question | undefined,
    SelectedAnswer: '',
    CampaignCoupon: undefined as Won | undefined,
    /** Repeats a step that has failed */
    again: undefined as (() => unknown) | undefined,
  })
  let progress: Progress
  let texts: Texts | undefined
  /** Questions that the latest answer skips; they are reported once that answer was taken */
  let jumped: Id[] | undefined
  let closed = false

  async function step(action: () => Promise<unknown>) {
    screen.again = undefined
    try {
      await action()
    } catch {
      screen.again = () => step(action)
    }
  }

  const show = (CampaignStatus: CampaignStatus, message = '') => Object.assign(screen, { CampaignStatus, message })

  // --- the way in

  async function open() {
    const found = await ask(
      kind.find().then(async ({ progress, texts }) => ({
        texts,
        progress: progress && { ...progress, questions: await notSettled(progress.questions) },
      })),
    )
    texts = found.texts
    if (found.progress) setTitle(found.progress.name)
    const begun = found.progress?.status === KRAPP.CampaignStatus.InProgress
    const answered = !found.progress?.questions.length
    if (!found.progress || (kind.game && answered && !begun))
      return show('NoCampaigns', await ask(Promise.resolve(kind.nothing(texts))))
    progress = found.progress
    Object.assign(screen, { questions: progress.questions, price: priceOf(progress) })
    // where every question is answered, the server still has to be told that the survey has ended, which `next` does
    if (begun || answered || view.started) return next()
    preferences.CampaignStatusMsglocal = texts?.rules
    show('WelcomNote', texts?.welcome)
  }

  async function enter() {
    if (!returned) {
      if (kind.renewsToken) void refreshToken()
      if (context.Userstatus === 'inActive') {
        await tellSuspended(here)
        return kind.leave()
      }
    }
    await step(open)
  }

  // --- from one question to the next

  /** Whether the user has the credits for the next question. Visitors need none. */
  async function canPay() {
    const me = user()
    if (!me || !screen.questions.length) return true
    const held = await ask(walletservice.getWalletPoints(me.id))
    // if the balance is not known, the server has to check it
    return !(held < priceOf(progress))
  }

  async function tellCredits() {
    const html = texts?.credits || 'You need more credits to go on.'
    show('NoCredits', html)
    if (!kind.game) return
    const choice = await openMessage({ html, buttons: ['Go to Wallet', 'Cancel'] }, { marker: 'Nocredits' })
    if (choice === 'Go to Wallet') await go('mainwallet')
    else goBackTo('allcampaigns')
  }

  function end() {
    void kind.db.RemoveCampaign(progress.uniqueId)
    kind.ended?.(progress.id)
    // the last question of the whole survey reports the end once more
    const last = screen.CurrentQuestion
    if (last && last.isAnswered === last.seqId) kind.ended?.(progress.id)
    show('CampaignCompleted', texts?.closing || 'Thank you for your answers.')
  }

  async function next() {
    if (!(await canPay())) return tellCredits()
    if (jumped) kind.skipped?.(progress.id, jumped)
    jumped = undefined
    const [question] = screen.questions
    if (!question) return end()
    Object.assign(screen, { CurrentQuestion: question, SelectedAnswer: '' })
    show('ShowQuestion')
  }

  // --- answers and what they win

  function win(coupon: AwardedCoupon): Won {
    const record = () => succeeds(kind.record(coupon))
    return { coupon, record, recorded: record() }
  }

  /**
   * Sends an answer. Since it was paid for, its results are handled even if the user has left the screen. `told` in its
   * result resolves once the message about a failure has closed.
   */
  async function send(answerText: string, { branch, jumps, skipped }: ReturnType<typeof follow>) {
    const question = screen.questions[0]!
    const questions = [question, ...skipped]
    const about = progress
    const price = priceOf(about)
    const tellMoved = () => void (price && raise('settled'))
    const take = async () => {
      const ids = questions.map(({ questionId }) => questionId)
      if (!(await succeeds(kind.db.RemoveQuestion(about.id, ...ids)))) void alert('question not removed')
    }
    // marks it as begun, so that it continues here if the app is closed before the answer has arrived
    void kind.db.RemoveQuestion(about.id)
    const reply = kind.answer({ about, question, answerText, optionStatus: branch })
    context.SettledQuestions ??= new Map()
    const settled = reply.then(
      () => true,
      () => !!kind.passesFailures,
    )
    for (const answered of questions) context.SettledQuestions.set(keyOf(answered), settled)
    // a reply without anything in it fails here, and is no answer
    const result = await reply
      .then(({ data }) => ({ won: data?.[0] && win(data[0]), failure: undefined }))
      .catch((error: unknown) => ({
        won: undefined,
        failure: isRefusal(error) ? REFUSED : uncertain(serverWords(error), perhaps(price)),
      }))
    const { won, failure } = result
    tellMoved()
    // after a failure, the server's next list tells whether these questions are still open
    if (failure) for (const answered of questions) context.SettledQuestions.delete(keyOf(answered))
    if (!failure || kind.passesFailures) void take()
    if (!failure && branch === 'End') kind.ended?.(about.id)
    else if (!failure) kind.skipped?.(about.id, jumps ? skipped.map(({ questionId }) => questionId) : [])
    if (closed && won) void keep(won)
    const lost = failure && failure !== REFUSED
    // the answer may have been paid for, so users who have left are told too
    const told = failure && (lost || !closed) ? alert(failure) : undefined
    // the server may book it only after the connection has ended
    if (lost) void told!.then(tellMoved)
    return { ...result, told }
  }

  const CheckAnswer = once(async () => {
    const { SelectedAnswer, CurrentQuestion } = screen
    if (!SelectedAnswer) return alert('Please choose an answer')
    const road = follow(screen.questions, SelectedAnswer)
    const { won, failure, told } = await ask(send(SelectedAnswer, road))
    if (told) await here(told)
    if (failure && !kind.passesFailures) return

    screen.questions = road.left
    if (road.jumps) jumped = failure ? road.skipped.map(({ questionId }) => questionId) : []
    screen.CampaignCoupon = won
    if (!failure && kind.game) await here(tellVerdict(CurrentQuestion as { answer?: string }, SelectedAnswer))
    if (!won) return step(next)
    show('ShowCoupon')
  })

  const tellVerdict = ({ answer }: { answer?: string }, given: string) =>
    answer === given
      ? alert('Your answer is correct, select “OK” to see what you have won', {
          title: 'Congratulations',
          button: 'OK',
        })
      : alert('Your answer is not correct, select “OK” to try the next question', { title: 'Sorry', button: 'OK' })

  function putAway() {
    if (screen.CampaignCoupon) void keep(screen.CampaignCoupon)
    screen.CampaignCoupon = undefined
  }

  const ShowNextQuestion = once(async () => {
    putAway()
    await step(next)
  })

  onScopeDispose(() => {
    closed = true
    putAway()
  })
  void locateOnce({ enableHighAccuracy: true })
  kind.prepareLeaving?.()
  void enter()
  return reactive({
    kind,
    state: screen,
    busy,
    /** The coupon on show, in the form that its picture takes */
    picture: computed(() => {
      const coupon = screen.CampaignCoupon?.coupon
      return (
        coupon && {
          picture: coupon.couponURL,
          cover: coupon.coverCouponURL,
          alt: coupon.commCustName,
          scratch: kind.game || coupon.scratchFunctionality === 'yes',
          link: linkOf(kind.game ? { ...coupon, type: 'SC' } : coupon),
          host: host || undefined,
          early: true,
        }
      )
    }),
    Buttontext: computed(() =>
      kind.game || screen.questions.length ? 'Save & Show Next Question' : 'Save, Thank You',
    ),
    StartExam: once(() => {
      view.started = true
      return step(next)
    }),
    CheckAnswer,
    ShowNextQuestion,
  })
}
