/** Width of a slide by the width of the device's screen. */
const slideWidths = [
  { from: 320, to: 380, width: 100 },
  { from: 390, to: 415, width: 117 },
  { from: 420, to: 500, width: 127 },
  { from: 501, to: 600, width: 137 },
]
export const slideWidth = (screen: number) =>
  slideWidths.find(({ from, to }) => screen >= from && screen <= to)?.width ?? 147

/** How many slides stand side by side at most, and how far apart. */
export const slideSettings = (slides: number) => ({
  most: slides < 4 ? 3 : slides < 6 ? 4 : 5,
  gap: slides === 1 ? 1 : 3,
})

/**
 * The width that shows as many whole slides as fit into the column, which a wide screen does not fill. A swipe moves on
 * by `step` slides, so that it passes over none.
 */
export function sliderSize(screen: number, slides: number, column = screen) {
  const slide = slideWidth(screen)
  const { most, gap } = slideSettings(slides)
  const whole = Math.min(most, slides, Math.max(1, Math.floor((column + gap) / (slide + gap))))
  return { slide, gap, width: whole * slide + (whole - 1) * gap, step: Math.min(3, whole) }
}
