import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from '@playwright/test';
import tailwindcss from '@tailwindcss/vite';
import { wholeTextTables } from '../tools/plugins/textTables.ts';
import type { Measurement } from './measure.ts';
import { servePage } from './servePage.ts';
import { tasksIn } from './tasks.ts';

const pieces = 100;
const slowDown = 4;

/** Whether a long answer of the assistant goes on as easily as it began. */
export async function measureAnswer(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const served = await servePage('bench/answer', folder, [tailwindcss(), wholeTextTables]);
  try {
    const page = await browser.newPage();
    await page.goto(served.address);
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
  } finally {
    await served.close();
    await rm(folder, { recursive: true });
  }
}

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

const call = (page: Page, name: 'hear' | 'goTo' | 'complete', input: number) =>
  page.evaluate(
    ([called, number]) =>
      (window as unknown as Record<string, (input: number) => Promise<void>>)[called]!(number),
    [name, input] as const,
  );
