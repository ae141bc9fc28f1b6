import type { Browser } from '@playwright/test';
import { seedMoment } from './seedMoment.ts';
import { compareLengths } from './lengths.ts';

const line = '[data-segment-id]';

/** Measures whether a moment with 10,000 lines opens and scrolls like one with 10. */
export const measureMoment = (browser: Browser) =>
  compareLengths(browser, {
    short: { title: 'A word in the corridor', lines: 10, items: 12 },
    long: { title: 'A conference of ten hours', lines: 10_000, items: 200 },
    // This transcript is so short that its page renders all lines at once.
    plain: { title: 'A lesson', lines: 100, items: 12 },
    seed: seedMoment,
    list: '/timeline',
    entry: (page, title) => page.getByRole('main').getByText(title, { exact: true }),
    async read(page) {
      // Use CSS selectors here. Searching by role or text would take processor time of the page, which is being
      // measured.
      await page.locator('[data-summary-kind]:not([aria-hidden] *)').first().waitFor();
      await page.locator('[role=tab]').nth(1).click();
      await page.locator(line).first().waitFor();
    },
    row: line,
    opening: 'Main-thread time to open a moment of 10,000 lines, against 10',
    scrolling:
      'Missed frames while its transcript scrolls, 4 times slower, against 100 plain lines',
  });
