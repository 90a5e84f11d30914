import { openDatabase, type Step } from './engine'

const opening = openDatabase()

// a step runs to its end at once, so the answers leave in the order of the questions
addEventListener('message', ({ data }: MessageEvent<Step[]>) => {
  opening
    .then((run) => run(data))
    .then(
      (result) => postMessage({ result }),
      (error: Error) => postMessage({ error }),
    )
})
