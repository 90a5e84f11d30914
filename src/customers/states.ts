/*
 * Declares the search, favourites and merchant list states, which get a title and no parameter
 * type.
 */
import { planned } from '../shell/states'

export const customerStates = {
  Voicesearch: planned({ title: 'Search' }),
  advancedcustomersearch: planned({ title: 'Search' }),
  advancedsearch: planned({ title: 'Search' }),
  favouritecustomers: planned({ title: 'My Favourites' }),
  restrictedompanieslist: planned({ title: 'Available Merchants' }),
}
