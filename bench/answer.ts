import type { Browser, Page } from '@playwright/test';
import type { Measurement } from './measure.ts';
import { tasksIn } from './tasks.ts';
import { withPage } from './withPage.ts';

const pieces = 100;
const slowDown = 4;

/** Whether a long answer of the assistant goes on as easily as it began. */
export const measureAnswer = (browser: Browser): Promise<Measurement[]> =>
  withPage('bench/answer', async (address) => {
    const page = await browser.newPage();
    await page.goto(address);
    const tasksOf = async (name: 'hear' | 'complete') => {
      await browser.startTracing(page, { categories: ['toplevel'] });
      await call(page, name, pieces);
      return tasksIn(await browser.stopTracing());
    };
    const words = async (place: number) => {
      await call(page, 'goTo', place);
      return tasksOf('hear');
    };
    // The first words warm the page up.
    await words(0);
    const beginning = await words(0);
    const end = await words(44_000);
    const completion = await tasksOf('complete');
    await page.close();
    return [
      {
        what: 'Processor time for the last words of an answer of 50,000 characters, against the first',
        value: (sum(end) / sum(beginning)).toFixed(2),
        goal: 'at most 1.5',
      },
      {
        what: 'Longest task meanwhile, at a quarter of the speed',
        value: `${(Math.max(...end) * slowDown).toFixed(0)} ms`,
        goal: 'at most 50 ms',
      },
      {
        what: 'Longest task when its citations appear, at a quarter of the speed',
        value: `${(Math.max(...completion) * slowDown).toFixed(0)} ms`,
        goal: 'at most 50 ms',
      },
    ];
  });

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

const call = (page: Page, name: 'hear' | 'goTo' | 'complete', input: number) =>
  page.evaluate(
    ([called, number]) =>
      (window as unknown as Record<string, (input: number) => Promise<void>>)[called]!(number),
    [name, input] as const,
  );
