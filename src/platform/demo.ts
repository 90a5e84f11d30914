/**
 * In the demo a browser stands in for the phone: the sandbox's control page sends it push messages, moves it,
 * presses its back button and holds codes before its scanner. One stream of events carries them all.
 */
export interface DemoEvents {
  push: { message?: string; additionalData: Record<string, unknown> }
  position: { latitude: number; longitude: number; accuracy: number }
  back: null
  /** The text of a code that is held before the scanner */
  code: string
}

let stream: EventSource | undefined

export function onDemoEvent<K extends keyof DemoEvents>(name: K, handler: (value: DemoEvents[K]) => void) {
  if (typeof EventSource === 'undefined') return
  stream ??= new EventSource('/sandbox/device')
  stream.addEventListener(name, (event) => handler(JSON.parse((event as MessageEvent<string>).data) as DemoEvents[K]))
}
