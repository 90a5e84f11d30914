import { ImageBaseURL } from '../settings'

/** The address of a picture of the server by its file path. */
export const pictureAddress = (path: string) => (/^https?:/.test(path) ? path : ImageBaseURL + path.replace(/^\//, ''))
