import type { Browser } from '@playwright/test';
import { seedMoment } from './seedMoment.ts';
import { compareLengths } from './lengths.ts';

const line = '[data-segment-id]';

/** Whether a moment of many hours opens and scrolls like one of a minute. */
export const measureMoment = (browser: Browser) =>
  compareLengths(browser, {
    short: { title: 'A word in the corridor', lines: 10, items: 12 },
    long: { title: 'A conference of ten hours', lines: 10_000, items: 200 },
    // Short enough for a page that holds all its lines.
    plain: { title: 'A lesson', lines: 100, items: 12 },
    file: seedMoment,
    list: '/timeline',
    entry: (page, title) => page.getByRole('main').getByText(title, { exact: true }),
    async read(page) {
      // These are found without much work for the page.
      await page.locator('[data-summary-kind]:not([aria-hidden] *)').first().waitFor();
      await page.locator('[role=tab]').nth(1).click();
      await page.locator(line).first().waitFor();
    },
    row: line,
    opening: 'Main-thread time to open a moment of 10,000 lines, against 10',
    scrolling:
      'Missed frames while its transcript scrolls, 4 times slower, against 100 plain lines',
  });
