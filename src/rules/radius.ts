/** How far away companies may be that a person wants to hear of, as user records write it. */
export const RadiusVal = [
  '5.00 Miles',
  '25.00 Miles',
  '50.00 Miles',
  '100.00 Miles',
  '500.00 Miles',
  '8500.00 Miles',
  'ALL',
]

/** The radii of Around Me. */
export const radii = ['1.00 Miles', '3.00 Miles', '5.00 Miles', '10.00 Miles'] as const

/** The radii around a place that a map of companies offers. */
export const radiiOrAll = [...radii, 'ALL']
