/*
 * Drives one page through functions that it keeps on `window`, and records a browser trace around
 * the steps that count. Each trace becomes a list of task durations, from which the rows take a
 * ratio of sums or the longest task. The page remembers the length of the answer between calls, so
 * the completion is measured on the text that the last growth left behind.
 */
import type { Browser, Page } from '@playwright/test';
import type { Measurement } from './measure.ts';
import { tasksIn } from './tasks.ts';
import { withPage } from './withPage.ts';

const pieces = 100;
const slowDown = 4;

/** Measures whether a long answer of the assistant grows as smoothly at its end as at its beginning. */
export const measureAnswer = (browser: Browser): Promise<Measurement[]> =>
  withPage('bench/answer', async (address) => {
    const page = await browser.newPage();
    await page.goto(address);
    const tasksOf = async (name: 'append' | 'complete') => {
      await browser.startTracing(page, { categories: ['toplevel'] });
      await call(page, name, pieces);
      return tasksIn(await browser.stopTracing());
    };
    // `goTo` adds 1,000 characters outside the trace, then 100 pieces of 50 characters are traced.
    // So `words(4000)` measures the growth from 5,000 to 10,000 characters, and `words(0)` from
    // 1,000 to 6,000.
    const words = async (place: number) => {
      await call(page, 'goTo', place);
      return tasksOf('append');
    };
    // Run the code once before measuring, because the browser runs new code more slowly.
    await words(0);
    const beginning = await words(0);
    const end = await words(4000);
    const completion = await tasksOf('complete');
    await page.close();
    return [
      {
        what: 'Processor time to show the end of an answer of 10,000 characters, against its beginning',
        value: (sum(end) / sum(beginning)).toFixed(2),
        goal: 'at most 1.5',
      },
      {
        what: 'Longest task while the answer grows, on a processor slowed down 4 times',
        value: `${(Math.max(...end) * slowDown).toFixed(0)} ms`,
        goal: 'at most 50 ms',
      },
      {
        what: 'Longest task when the citations appear, on a processor slowed down 4 times',
        value: `${(Math.max(...completion) * slowDown).toFixed(0)} ms`,
        goal: 'at most 50 ms',
      },
    ];
  });

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

const call = (page: Page, name: 'append' | 'goTo' | 'complete', input: number) =>
  page.evaluate(
    ([called, number]) =>
      (window as unknown as Record<string, (input: number) => Promise<void>>)[called]!(number),
    [name, input] as const,
  );
