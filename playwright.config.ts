import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { defineConfig } from '@playwright/test';
import { browserEnvironment, findBrowser } from './tools/commands/browser.mjs';

const recordings = /(firefox|floating|live|record)[^/]*\.journey\.ts$/i;

const workers = Math.min(8, availableParallelism());

// Every browser that is started below draws with the same letters, whatever the machine has.
process.env.FONTCONFIG_FILE = join(import.meta.dirname, 'tools/plugins/fonts.conf');

export default defineConfig({
  testDir: 'journeys',
  fullyParallel: true,
  workers,
  // Who records waits most of the time, and leaves the processors to the others.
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
  // A page may take its time on a busy machine, and some journeys load a dozen.
  timeout: 240_000,
  retries: 1,
  expect: { timeout: 30_000 },
  reporter: process.env.JOURNEYS_REPORT
    ? [['line'], ['json', { outputFile: process.env.JOURNEYS_REPORT }]]
    : 'line',
  use: {
    // Whoever waits for a button longer than this is told what covers it. A busy browser draws no frame for half a minute.
    actionTimeout: 60_000,
    locale: 'en-US',
    launchOptions: {
      executablePath: findBrowser(),
      env: browserEnvironment(),
      args: ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'],
    },
  },
});
