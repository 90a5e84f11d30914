import type { ExchangeFees } from '../../src/services/transfercreditsservice.ts'
import type { SandDollarAccount, SandDollarTransaction } from '../../src/services/paymentservice.ts'
import { money } from '../../src/rules/money.ts'
import type { Company } from './companies.ts'

/** A Sand Dollar account: linked by a person, held by a company, or waiting to be linked with its activation code. */
export interface TownAccount extends SandDollarAccount {
  id: string
  endUserId?: string
  commCustId?: string
  /** Links the account, once */
  activationCode?: string
  balance: number
  /** The latest first */
  movements: SandDollarTransaction[]
}

const DOMAIN = 'sanddollar.example'

export const account = (id: string, actNum: string, more: Partial<TownAccount>): TownAccount => ({
  id,
  actNum,
  deviceNo: `D${id}`,
  actMode: 'sub',
  createdDtTime: Math.floor(Date.now() / 1000),
  balance: 0,
  movements: [],
  ...more,
})

/** Companies that take Sand Dollar, and accounts that people can link. */
export const sandDollarAccounts = (companies: Company[]): TownAccount[] => [
  ...['k1', 'k13', 'k24', 'k14'].map((commCustId, place) => {
    const actNum = `SDM10000${place + 1}`
    const { name } = companies.find(({ id }) => id === commCustId)!
    const identifier = `${name.toUpperCase().replace(/\W/g, '')}@${DOMAIN}`
    return account(`sm${place + 1}`, actNum, { commCustId, identifier })
  }),
  ...['REEF2580', 'PALM1379', 'TIDE4826'].map((activationCode, place) =>
    account(`sp${place + 1}`, `SDP20000${place + 1}`, { activationCode, balance: 60, walletId: `w${place + 1}` }),
  ),
]

/** What exchanges cost, and what one credit and one Sand Dollar are worth. */
export const exchanges: (ExchangeFees & { kvTokenVal: number; sandDollorTokenVal: number })[] = [
  { currency: 'KVTOSAND', convCommision: 1.25, convFixedFee: 0.2, kvTokenVal: 1, sandDollorTokenVal: 1 },
  { currency: 'SANDENDTOEND', convCommision: 0.75, convFixedFee: 0.05, kvTokenVal: 1, sandDollorTokenVal: 1 },
]

/** How much people without approved documents may move, and how many accounts of their own everybody may have. */
export const sandDollarLimits = { kycLimit: 500, sandActCreationLimit: 2 }

export const walletTiers = [
  { id: 'tier1', name: 'Tier 1', limit: 500 },
  { id: 'tier2', name: 'Tier 2', limit: 8000 },
].map((tier) => ({ ...tier, name: `${tier.name}, up to ${money(tier.limit)}` }))

export const districts = ['New Providence', 'Grand Bahama', 'Abaco', 'Exuma', 'Eleuthera', 'Andros']

/** What the codes of accounts say: one links an account, the other pays it. */
export const codesOf = (accounts: TownAccount[]) =>
  accounts.flatMap(({ activationCode, identifier, actNum }) => [
    ...(activationCode ? [{ name: `Link ${actNum}`, printed: `nzia:activate/${activationCode}` }] : []),
    ...(identifier ? [{ name: `Pay ${identifier}`, printed: `nzia:qr/${identifier}` }] : []),
  ])
