/*
 * Makes up the town's telephone book as one fixed list, built once when the module loads. Each
 * first name is paired with each last name, and a person's place in that list alone decides the
 * address and the phone number.
 */
import type { ResidentEntry } from '../../src/services/categoriesservice.ts'
import { phoneOf } from './companies.ts'

/**
 * A name added here or to the last names moves the people after it to other places, and so to
 * other addresses and numbers.
 */
const first =
  'Adina Alphonso Ambrose Anishka Barrington Bianca Bradley Calpurnia Cedric Clarence Delores Deon Desiree Edmund Elva Errol Felicity Franklyn Garnet Gwendolyn Hartman Hilda Ishmael Ivy Jamal Jennifer Kendal Keva Lavinia Lynden Marvin Mavis Nadia Nehemiah Olive Orville Patrice Philip Quinton Rhonda Rodney Sabrina Samson Tamika Theophilus Ural Valderine Vernon Wellington Yasmin Zane Zelma'.split(
    ' ',
  )
const last =
  'Adderley Albury Archer Bain Bannister Bethel Bowe Burrows Butler Carey Cartwright Cash Clarke Cooper Culmer Darville Davis Deveaux Dorsett Farquharson Ferguson Forbes Gibson Glinton Hanna Hepburn Ingraham Johnson Kemp Knowles Lightbourne Lockhart Major McKinney McPhee Miller Minnis Moncur Moss Munroe Newbold Nottage Pinder Poitier Pratt Roberts Rolle Russell Sands Saunders Sawyer Smith Stubbs Strachan Sweeting Symonette Thompson Turnquest Wells Williamson'.split(
    ' ',
  )
const streets = ['Bay Street', 'Village Road', 'Soldier Road', 'Carmichael Road', 'Yamacraw Hill Road']

/**
 * Place 181 gives 2 Village Road. As 180 is a multiple of the five streets, addresses repeat after
 * 180 people, while phoneOf gets a different number for each.
 */
const resident = (firstName: string, lastName: string, place: number): ResidentEntry => ({
  firstName,
  lastName,
  address: `${(place % 180) + 1} ${streets[place % streets.length]}, Nassau, New Providence`,
  phoneNumber: phoneOf(3000 + place),
})

/** A few thousand people with a telephone; some have written their names in their own way. */
export const residents: ResidentEntry[] = [
  ...first.flatMap((firstName) => last.map((lastName) => [firstName, lastName] as const)),
  ['adele', 'Bullard'] as const,
  ['', 'Whylly'] as const,
].map(([firstName, lastName], place) => resident(firstName, lastName, place))
