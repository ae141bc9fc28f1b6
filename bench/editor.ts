/*
 * Types into a short and a very long text in the editor and compares the work for each key. Both
 * runs use a new page, whose query gives the number of characters.
 */
import type { Browser } from '@playwright/test';
import type { Measurement } from './measure.ts';
import { tasksIn } from './tasks.ts';
import { withPage } from './withPage.ts';

const keys = 100;

/** Measures whether a typed character appears within one frame, even in a very long summary. */
export const measureEditor = (browser: Browser): Promise<Measurement[]> =>
  withPage('bench/editor', async (address) => {
    const short = await workOfKey(browser, `${address}?500`);
    const long = await workOfKey(browser, `${address}?50000`);
    return [
      {
        what: 'Milliseconds of work for a key in 50,000 characters, against 500',
        value: `${long.toFixed(1)} / ${short.toFixed(1)}`,
        goal: 'under 16.7',
      },
    ];
  });

async function workOfKey(browser: Browser, address: string): Promise<number> {
  const page = await browser.newPage();
  await page.goto(address);
  await page.getByRole('textbox').locator('p').first().click();
  const write = async () => {
    for (let key = 0; key < keys; key += 1) await page.keyboard.press('a');
  };
  // Runs the code once before the trace, so that its slower first execution isn't counted. The
  // text is therefore 100 characters longer when the trace begins.
  await write();
  await browser.startTracing(page, { categories: ['toplevel'] });
  await write();
  const tasks = tasksIn(await browser.stopTracing());
  await page.close();
  // Spreads all traced work over the keys: 250 ms for 100 keys give 2.5 ms.
  return tasks.reduce((sum, task) => sum + task, 0) / keys;
}
