/**
 * In the demo a browser stands in for the phone: the sandbox's control page sends it push messages, moves it and
 * presses its back button. One stream of events carries them all.
 */
export interface DemoEvents {
  push: { message?: string; additionalData: Record<string, unknown> }
  position: { latitude: number; longitude: number; accuracy: number }
  back: null
}

let stream: EventSource | undefined

export function onDemoEvent<K extends keyof DemoEvents>(name: K, handler: (value: DemoEvents[K]) => void) {
  if (typeof EventSource === 'undefined') return
  stream ??= new EventSource('/sandbox/device')
  stream.addEventListener(name, (event) => handler(JSON.parse((event as MessageEvent<string>).data) as DemoEvents[K]))
}
