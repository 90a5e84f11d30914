/*
 * Runs the tests in four workers against one preview server, in a phone-sized browser with touch.
 */
import { defineConfig } from '@playwright/test'

/**
 * Server and tests both use it; `--strictPort` fails on a taken port instead of choosing another.
 */
const port = Number(process.env.WALK_PORT ?? 4199)

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: 4,
  timeout: 90_000,
  // a busy machine takes its time
  expect: { timeout: 15_000 },
  reporter: 'list',
  use: {
    baseURL: `http://localhost:${port}`,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: process.env.CHROMIUM, args: ['--no-sandbox'] },
  },
  webServer: {
    command: `npx vite preview --port ${port} --strictPort --bypass-lock`,
    url: `http://localhost:${port}`,
  },
})
