import { ImageBaseURL } from '../settings'

/** The address of a picture of the server by its file path; none where that is missing. */
export const pictureAddress = (path = '') =>
  !path || /^https?:/.test(path) ? path : ImageBaseURL + path.replace(/^\//, '')
