import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findBrowser } from './tools/browser.mjs';
import { printedPages } from './tools/printedPages.ts';
import { testServices } from './tools/testServices.ts';
import { textTables } from './tools/textTables.ts';

export default defineConfig({
  test: {
    projects: [
      {
        plugins: [textTables()],
        test: {
          name: 'rules',
          environment: 'node',
          include: ['{src,service,schema,tools}/**/*.test.ts'],
          exclude: ['**/*.browser.test.ts', '**/node_modules/**'],
          // A busy machine may take its time to read the modules.
          hookTimeout: 60_000,
          testTimeout: 30_000,
        },
      },
      {
        extends: './vite.config.ts',
        // All packages are prepared at the start: one that is found later reloads the page under a running test.
        optimizeDeps: { entries: ['src/**/*.{ts,tsx}'] },
        plugins: [testServices()],
        test: {
          name: 'browser',
          include: ['src/**/*.browser.test.{ts,tsx}'],
          // What moves or waits on the screen may come late on a busy machine.
          retry: 1,
          testTimeout: 60_000,
          expect: { poll: { timeout: 8000 } },
          setupFiles: ['tools/emptyStorage.ts'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: {
                executablePath: findBrowser(),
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
