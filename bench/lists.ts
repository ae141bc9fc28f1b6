/*
 * Compares the share of missed frames in two variants of the same page, plain and windowed. Each
 * variant is loaded, scrolled and closed before the next one starts, so that they don't compete
 * for the processor.
 */
import type { Browser } from '@playwright/test';
import { type Measurement, percent } from './measure.ts';
import { missedInScroll } from './scrolling.ts';
import { withPage } from './withPage.ts';

/** Measures whether a list of 10,000 rows scrolls like a short one. */
export const measureLists = (browser: Browser): Promise<Measurement[]> =>
  withPage('bench/lists', async (address) => {
    const plain = await scrollThrough(browser, address);
    const windowed = await scrollThrough(browser, `${address}?windowed`);
    return [
      {
        what: 'Missed frames while 10,000 rows scroll, 4 times slower, against 100 plain rows',
        value: `${percent(windowed)} / ${percent(plain)}`,
        goal: '0% / 0%',
      },
    ];
  });

async function scrollThrough(browser: Browser, address: string): Promise<number> {
  const page = await browser.newPage();
  await page.goto(address);
  // Scrolling needs rows, so wait until the first one is visible.
  await page.locator('section').first().waitFor();
  const missed = await missedInScroll(page, 'section');
  await page.close();
  return missed;
}
