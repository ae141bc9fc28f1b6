/*
 * Adds the same number of lines to a short and a long transcript, and compares the processor time
 * of the browser's tasks. Each transcript gets its own page, which is warmed up, traced and closed
 * before the next one opens.
 */
import type { Browser, Page } from '@playwright/test';
import type { Measurement } from './measure.ts';
import { tasksIn } from './tasks.ts';
import { withPage } from './withPage.ts';

const events = 100;
/**
 * Nothing here slows the browser down. The longest task is multiplied instead, so 12 ms is
 * reported as 48 ms.
 */
const slowDown = 4;

/** Measures whether new lines take as little processor time in a long live transcript as in a short one. */
export const measureLiveSession = (browser: Browser): Promise<Measurement[]> =>
  withPage('bench/live', async (address) => {
    const short = await measureLines(browser, `${address}?lines=50`);
    const long = await measureLines(browser, `${address}?lines=5000`);
    // Both runs add equally many lines, so the ratio of the sums is also the ratio for one line:
    // 300 ms against 200 ms gives 1.50.
    return [
      {
        what: 'Processor time for a new live line after 5,000 lines, against 50',
        value: (sum(long) / sum(short)).toFixed(2),
        goal: 'at most 1.5',
      },
      {
        what: 'Longest task while lines arrive, on a processor slowed down 4 times',
        value: `${(Math.max(...long) * slowDown).toFixed(0)} ms`,
        goal: 'at most 50 ms',
      },
    ];
  });

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

async function measureLines(browser: Browser, address: string): Promise<number[]> {
  const page = await browser.newPage();
  await page.goto(address);
  await page.locator('[data-segment-id]').first().waitFor();
  // Add some lines before measuring, because the browser runs new code more slowly.
  await addLines(page, events / 4);
  // Tracing starts after the 25 lines for warming up, so their tasks don't count.
  await browser.startTracing(page, { categories: ['toplevel'] });
  await addLines(page, events);
  const tasks = tasksIn(await browser.stopTracing());
  await page.close();
  return tasks;
}

const addLines = (page: Page, count: number) =>
  page.evaluate(
    (lines) =>
      (window as unknown as { addLines: (count: number) => Promise<void> }).addLines(lines),
    count,
  );
