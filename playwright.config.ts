import { defineConfig, devices } from '@playwright/test';

import { findChromium } from './scripts/chromium';

const timezoneId = 'Asia/Shanghai';
// The server of each walk dates what it plants; "yesterday" is to be the browser's.
process.env.TZ = timezoneId;

export default defineConfig({
  testDir: 'e2e',
  outputDir: '.cache/e2e',
  fullyParallel: true,
  workers: 4,
  // Generous, for busy machines: a walk that works takes a few seconds.
  timeout: 180_000,
  expect: { timeout: 30_000 },
  retries: process.env.CI ? 2 : 0,
  forbidOnly: !!process.env.CI,
  reporter: 'list',
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    actionTimeout: 60_000,
    locale: 'zh-CN',
    timezoneId,
    screenshot: 'only-on-failure',
    trace: 'retain-on-failure',
    launchOptions: {
      executablePath: findChromium(),
      args: ['--disable-background-networking', '--autoplay-policy=no-user-gesture-required'],
    },
  },
});
