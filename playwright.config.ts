import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { defineConfig } from '@playwright/test';
import { browserEnvironment, findBrowser } from './tools/commands/browser.mjs';

const recordings = /(firefox|floating|live|record)[^/]*\.journey\.ts$/i;

const workers = Math.min(8, availableParallelism());

// Makes every browser use the same fonts, whatever is installed on the machine.
process.env.FONTCONFIG_FILE = join(import.meta.dirname, 'tools/plugins/fonts.conf');

export default defineConfig({
  testDir: 'journeys',
  fullyParallel: true,
  workers,
  // Journeys that record mostly wait, so more of them can run at the same time.
  projects: [
    {
      name: 'recordings',
      testMatch: recordings,
      workers: Math.ceil(workers * 0.75),
    },
    {
      name: 'pages',
      testMatch: '*.journey.ts',
      testIgnore: recordings,
      workers: Math.ceil(workers * 0.6),
    },
  ],
  // Busy machines are slow, and some journeys load a dozen pages.
  timeout: 240_000,
  retries: 1,
  expect: { timeout: 30_000 },
  reporter: process.env.JOURNEYS_REPORT
    ? [['line'], ['json', { outputFile: process.env.JOURNEYS_REPORT }]]
    : 'line',
  use: {
    // After this time, an action fails with the reason, for example the element that covers a button. It is long,
    // because a busy browser may render nothing for half a minute.
    actionTimeout: 60_000,
    locale: 'en-US',
    launchOptions: {
      executablePath: findBrowser(),
      env: browserEnvironment(),
      args: ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'],
    },
  },
});
