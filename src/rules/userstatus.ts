/** What the states of an account, and of the review of somebody's documents, are called; other states have no word. */
const accountWords = new Map([
  ['active', 'Active'],
  ['inActive', 'Suspension'],
])
const reviewWords = new Map([
  ['pending', 'Pending'],
  ['approved', 'Approved'],
  ['onhold', 'On Hold'],
])
export const accountWord = (status = '') => accountWords.get(status) ?? ''
export const reviewWord = (status = '') => reviewWords.get(status) ?? ''
