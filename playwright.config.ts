import { defineConfig } from '@playwright/test';
import { findBrowser } from './tools/browser.mjs';

export default defineConfig({
  testDir: 'journeys',
  testMatch: '*.journey.ts',
  fullyParallel: true,
  workers: 5,
  // A page may take its time on a busy machine.
  timeout: 120_000,
  retries: 1,
  expect: { timeout: 30_000 },
  reporter: process.env.JOURNEYS_REPORT
    ? [['line'], ['json', { outputFile: process.env.JOURNEYS_REPORT }]]
    : 'line',
  use: {
    // Whoever waits for a button longer than this is told what covers it.
    actionTimeout: 30_000,
    locale: 'en-US',
    launchOptions: {
      executablePath: findBrowser(),
      args: ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'],
    },
  },
});
