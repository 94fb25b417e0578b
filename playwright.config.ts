import { defineConfig } from '@playwright/test'
import { knownChromium } from './scripts/setup.mjs'

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.journey.ts',
  globalSetup: './scripts/learn.mjs',
  fullyParallel: true,
  // Each journey runs a browser and a backend: more of them at once are slower, and miss moments.
  workers: '65%',
  // A busy machine may miss a moment; the list names those as flaky.
  retries: 2,
  reporter: 'list',
  timeout: 120_000,
  // As long as the app itself waits, such as for a photo that a busy machine reads.
  expect: { timeout: 30_000 },
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    // A journey that changes what the town answers must be asked first.
    serviceWorkers: 'block',
    // Pages stand at once, so that a journey never meets two of them.
    contextOptions: { reducedMotion: 'reduce' },
    screenshot: 'only-on-failure',
    // Filming every journey for the few that fail would take a third of their time.
    trace: { mode: 'retain-on-failure', screenshots: false },
    // The certificate of `tests/https-proxy.ts` is nobody's.
    ignoreHTTPSErrors: true,
    launchOptions: {
      executablePath: knownChromium(),
      args: [
        '--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run',
        '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream', '--autoplay-policy=no-user-gesture-required',
        '--host-resolver-rules=MAP town.test 127.0.0.1',
      ],
    },
  },
})
