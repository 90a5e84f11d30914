/** Server records are named by ids that arrive as text or as numbers. */
export type Id = string | number

/** Whole comparison, number and text alike: 12 is "12" and never "112". A missing id equals nothing. */
export const sameId = (a: Id | null | undefined, b: Id | null | undefined) =>
  a != null && b != null && String(a) === String(b)
