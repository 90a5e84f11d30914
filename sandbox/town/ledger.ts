import { money, rounded } from '../../src/rules/money.ts'
import type { Company } from './companies.ts'
import type { Person } from './people.ts'
import type { TownAccount } from './sanddollar.ts'
import type { Booked } from './pointofsale.ts'
import { inSeconds, newId, type Town } from './town.ts'

/** A payment waits at its till until the company approves or cancels it; all else is approved at once. */
export type PaymentState = 'pending' | 'approved' | 'cancelled' | 'Refunded' | 'cashBackRefund'

/** How somebody's credits change: above 0 they come, below 0 they go. */
export type Move = [person: Person, credits: number]

export function move(moves: Move[]) {
  for (const [person, credits] of moves) person.balance = rounded(person.balance + credits)
}

/**
 * Moves credits: changes all balances together, and adds one record to the town's transactions, where histories, tills
 * and reports find it. If a balance is too small, nothing changes.
 */
export function book(town: Town, moves: Move[], record: Partial<Booked> & { status?: PaymentState }) {
  if (moves.some(([{ balance }, credits]) => rounded(balance + credits) < 0)) return undefined
  move(moves)
  const booked: Booked = { id: newId('T'), createdDtTime: inSeconds(), status: 'approved', ...record }
  town.transactions.unshift(booked)
  return booked
}

/** A Sand Dollar account changes, with a line in its own list; false when its balance does not reach. */
export function moveSandDollar(moved: TownAccount, amount: number, party: string) {
  if (rounded(moved.balance + amount) < 0) return false
  moved.balance = rounded(moved.balance + amount)
  const direction = amount < 0 ? 'out' : 'in'
  moved.movements.unshift({ id: newId('M'), amt: Math.abs(amount), direction, party, createdDtTime: inSeconds() })
  return true
}

/** Why somebody's wallet cannot pay a company so much, if it cannot. */
export function walletRefusal({ restricted, balance }: Person, { name, offers }: Company, total: number) {
  if (restricted && !offers.includes('restrictedCredits'))
    return { success: false, type: 'RestrictedWallet', message: `Your credits cannot be spent at <b>${name}</b>.` }
  if (total > balance)
    return { success: false, type: 'creditsNotAvailable', message: `Your wallet holds only KVT ${money(balance)}.` }
  return undefined
}
