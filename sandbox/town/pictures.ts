const colours = ['#0b5680', '#009bee', '#e2725b', '#2a9d8f', '#8a5a9e', '#d9902f', '#3a7d44', '#b5446e']
const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** Draws the picture of a name: its initials on a colour of its own; "wide" pictures carry the whole name. */
export function drawPicture(name: string, wide: boolean) {
  const colour = colours[[...name].reduce((sum, sign) => sum + sign.charCodeAt(0), 0) % colours.length]!
  const initials = name
    .split(/\s+/)
    .map((word) => word[0])
    .join('')
    .slice(0, 2)
    .toUpperCase()
  const [width, height] = wide ? [600, 260] : [200, 200]
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">
<rect width="100%" height="100%" rx="${wide ? 0 : 40}" fill="${colour}"/>
<path d="M0 ${height * 0.8}q${width / 8}-30 ${width / 4} 0t${width / 4} 0 ${width / 4} 0 ${width / 4} 0V${height}H0z" fill="#fff" opacity=".2"/>
<text x="50%" y="56%" text-anchor="middle" fill="#fff" font-family="sans-serif" font-weight="600" font-size="${wide ? 42 : 84}">${escape(wide ? name : initials)}</text></svg>`
}

/** File paths as the server writes them into its records. */
export const picture = (name: string) => `pictures/${encodeURIComponent(name)}.svg`
export const banner = (name: string) => `pictures/wide/${encodeURIComponent(name)}.svg`
