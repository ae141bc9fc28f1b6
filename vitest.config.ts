import { join } from 'node:path';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { browserEnvironment, findBrowser } from './tools/commands/browser.mjs';
import { keptSources } from './tools/plugins/keptSources.ts';
import { printedPages } from './tools/plugins/printedPages.ts';
import { testServices } from './tools/plugins/testServices.ts';

/** In milliseconds. How long tests wait for something to happen. It is long, because busy machines are slow. */
const patience = 60_000;
/** A test has many steps, and each of them may take that long. */
const testTimeout = 5 * patience;

// Makes every browser use the same fonts, whatever is installed on the machine.
process.env.FONTCONFIG_FILE = join(import.meta.dirname, 'tools/plugins/fonts.conf');

export default defineConfig({
  test: {
    // Vitest reads this setting only here, not in `projects`.
    browser: { connectTimeout: 240_000 },
    projects: [
      {
        test: {
          name: 'rules',
          environment: 'node',
          include: ['{src,service,schema,tools}/**/*.test.ts'],
          setupFiles: ['tools/plugins/firstTexts.ts'],
          exclude: ['**/*.browser.test.ts', '**/node_modules/**'],
          hookTimeout: 120_000,
          testTimeout,
          expect: { poll: { timeout: patience } },
        },
      },
      {
        extends: './vite.config.ts',
        // Prepares all packages at the start. If Vite found one later, it would reload the page during a test.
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
              // Without this timeout, a missing element would let its test wait until the whole test times out.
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
