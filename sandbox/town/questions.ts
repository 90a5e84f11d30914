/** What an answer wins: whose coupon, its name and link, and whether it hides under a cover. */
export interface Prize {
  /** The company that gives it; without one it is the platform */
  companyId?: string
  title: string
  linkType: string
  link: string
  type?: 'SC' | 'GC'
  scratch?: boolean
}

export interface TownQuestion {
  id: string
  text: string
  /** Each with what follows it: "Next", "End" or the id of a later question */
  options: { option: string; value: string }[]
  prize?: Prize
}

/** Options that lead on, but for those with a value of their own. */
export const options = (texts: string[], values: Record<string, string> = {}) =>
  texts.map((option) => ({ option, value: values[option] ?? 'Next' }))
