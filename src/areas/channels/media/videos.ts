import { outside } from '../../../settings'

/** The hosts of videos: how an address there names a video, and where its player is. */
const hosts = [
  {
    id: /(?:youtu\.be\/|youtube(?:-nocookie)?\.com\/(?:(?:embed|shorts|live|v)\/|watch\/?\?(?:[^#]*&)?v=))([\w-]+)/i,
    player: outside.youtubePlayer,
    video: (id: string) => `${id}?autohide=1&theme=light`,
  },
  {
    // the id is the first part of the path that is a whole number
    id: /vimeo\.com\/(?:[^?#]*?\/)??(\d+)(?![^/?#])/i,
    player: outside.vimeoPlayer,
    video: (id: string, remote: boolean) =>
      `video/${id}?${remote ? 'title=0&byline=0&portrait=0&api=1' : 'autoplay=0&color=f00'}`,
  },
]

/** The address of the player for a video's page; `remote` if the app starts and stops it. Other pages have none. */
export function playerFor(address: string, remote = false) {
  for (const { id, player, video } of hosts) {
    const found = player && id.exec(address)?.[1]
    if (found) return player + video(found, remote)
  }
  return undefined
}
