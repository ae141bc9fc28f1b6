import { join } from 'node:path';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { browserEnvironment, findBrowser } from './tools/commands/browser.mjs';
import { keptSources } from './tools/plugins/keptSources.ts';
import { printedPages } from './tools/plugins/printedPages.ts';
import { testServices } from './tools/plugins/testServices.ts';
import { textTables } from './tools/plugins/textTables.ts';

/** In milliseconds. A busy machine may take its time: what a test waits for counts when it comes late, too. */
const patience = 60_000;
/** A test has many steps, each with that patience. */
const testTimeout = 5 * patience;

// The browsers draw with the same letters, whatever the machine has.
process.env.FONTCONFIG_FILE = join(import.meta.dirname, 'tools/plugins/fonts.conf');

export default defineConfig({
  test: {
    // Only here does it count for the projects.
    browser: { connectTimeout: 240_000 },
    projects: [
      {
        plugins: [textTables()],
        test: {
          name: 'rules',
          environment: 'node',
          include: ['{src,service,schema,tools,bench}/**/*.test.ts'],
          exclude: ['**/*.browser.test.ts', '**/node_modules/**'],
          hookTimeout: 120_000,
          testTimeout,
          expect: { poll: { timeout: patience } },
        },
      },
      {
        extends: './vite.config.ts',
        // All packages are prepared at the start: one that is found later reloads the page under a running test.
        optimizeDeps: { entries: ['src/**/*.{ts,tsx}'] },
        plugins: [keptSources(), testServices()],
        test: {
          name: 'browser',
          include: ['src/**/*.browser.test.{ts,tsx}'],
          hookTimeout: 120_000,
          testTimeout,
          expect: { poll: { timeout: patience } },
          setupFiles: ['tools/plugins/vitestSetup.ts'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              // Without it, whoever waits for an element waits for as long as the whole test may last.
              actionTimeout: patience,
              launchOptions: {
                executablePath: findBrowser(),
                env: browserEnvironment(),
                args: ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'],
              },
            }),
            instances: [{ browser: 'chromium' }],
            commands: { printedPages },
          },
        },
      },
    ],
  },
});
