import { createApp } from 'vue'
import { demo } from '../settings'
import { onDemoEvent } from './demo'
import { onPhone } from './native'
import { askInTurn } from './permission'

export interface ScanOptions {
  /** Stands beside the picture of the camera */
  prompt: string
  orientation?: 'landscape' | 'portrait'
  /** How long the text that was read stays on show, in milliseconds */
  shownFor?: number
  /** Ends the scan without a code, as when its screen closes */
  signal?: AbortSignal
}

/** What looks for a code while the scanner is open. */
export interface CodeReader {
  /** Calls with every code that comes into view. */
  start(onRead: (text: string) => void): Promise<void>
  stop(): Promise<void>
  camera?: {
    turn(): Promise<void>
    toggleTorch(): Promise<void>
  }
}

/** What a scan rejects with when the user has not permitted the camera */
export const cameraRefused = new Error('the camera is not permitted')

export const scanner = {
  /** Reads one QR or PDF417 code; empty when the user cancelled. Rejects where the camera cannot be used. */
  async scan(options: ScanOptions): Promise<string> {
    const { default: ScannerView } = await import('./ScannerView.vue')
    const reader = onPhone ? await phoneCamera(options) : typedCode
    const place = document.createElement('div')
    let app: ReturnType<typeof createApp> | undefined
    try {
      return await new Promise<string>((resolve, reject) => {
        const cancel = () => resolve('')
        if (options.signal?.aborted) return cancel()
        options.signal?.addEventListener('abort', cancel)
        const { prompt, shownFor } = options
        app = createApp(ScannerView, { prompt, shownFor, reader, onRead: resolve, onFailed: reject, onCancel: cancel })
        app.mount(document.body.appendChild(place))
      })
    } finally {
      app?.unmount()
      place.remove()
      await reader.stop()
    }
  },
}

/** The camera's picture lies behind the page, which the scanner makes see-through. */
async function phoneCamera({ orientation }: ScanOptions): Promise<CodeReader> {
  const [{ BarcodeScanner, BarcodeFormat, LensFacing }, { ScreenOrientation }] = await Promise.all([
    import('@capacitor-mlkit/barcode-scanning'),
    import('@capacitor/screen-orientation'),
  ])
  let lensFacing = LensFacing.Front
  let stopped = false
  const look = async () => {
    if (stopped) return
    await BarcodeScanner.startScan({ formats: [BarcodeFormat.QrCode, BarcodeFormat.Pdf417], lensFacing })
    // not every camera has a light
    if ((await BarcodeScanner.isTorchAvailable()).available) await BarcodeScanner.enableTorch()
  }
  return {
    async start(onRead) {
      const { camera } = await askInTurn(BarcodeScanner)
      if (camera !== 'granted') throw cameraRefused
      // the user may have left while the permission was asked for
      if (stopped) return
      if (orientation) await ScreenOrientation.lock({ orientation })
      // a code that holds no text has no raw value
      await BarcodeScanner.addListener('barcodesScanned', ({ barcodes }) => onRead(barcodes[0]?.rawValue ?? ''))
      await look()
    },
    async stop() {
      stopped = true
      await Promise.allSettled([
        BarcodeScanner.removeAllListeners(),
        BarcodeScanner.stopScan(),
        orientation && ScreenOrientation.unlock(),
      ])
    },
    camera: {
      async turn() {
        lensFacing = lensFacing === LensFacing.Front ? LensFacing.Back : LensFacing.Front
        await BarcodeScanner.stopScan()
        await look()
      },
      toggleTorch: () => BarcodeScanner.toggleTorch(),
    },
  }
}

/** In a browser the code is typed; in the demo the control page can hold one before the scanner. */
let showCode = (_text: string) => {}
const typedCode: CodeReader = {
  async start(onRead) {
    showCode = onRead
  },
  async stop() {
    showCode = () => {}
  },
}
if (demo && !onPhone) onDemoEvent('code', (text) => showCode(text))
