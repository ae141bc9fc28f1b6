import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from '@playwright/test';
import { startService } from '../service/service.ts';
import { fileMoment } from './fileMoment.ts';
import { median, type Measurement, percent } from './measure.ts';
import { openPage } from './recordingPage.ts';
import { lateFrames } from './scrolling.ts';
import { tasksIn } from './tasks.ts';

const runs = 5;
const moments = {
  short: { title: 'A word in the corridor', lines: 10, items: 12 },
  /** Short enough for a page that holds all its lines. */
  plain: { title: 'A lesson', lines: 100, items: 12 },
  long: { title: 'A conference of ten hours', lines: 10_000, items: 200 },
};
const line = '[data-segment-id]';

/** Whether a moment of many hours opens and scrolls like one of a minute. */
export async function measureMoment(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  // Its first start makes the sample account.
  await (await startService({ data: folder, port: 0 })).close();
  for (const moment of Object.values(moments)) fileMoment(folder, moment);
  const service = await startService({ data: folder, port: 0 });
  const page = await openPage(browser, service.port);
  try {
    const openings = [];
    for (let run = 0; run < runs; run += 1) {
      const short = await open(browser, page, moments.short.title);
      openings.push({ short, long: await open(browser, page, moments.long.title) });
    }
    const ratio =
      median(openings.map(({ long }) => long)) / median(openings.map(({ short }) => short));
    const long = await lateFrames(browser, page, line);
    await open(browser, page, moments.plain.title);
    const plain = await lateFrames(browser, page, line);
    return [
      {
        what: 'Main-thread time to open a moment of 10,000 lines, against 10',
        value: ratio.toFixed(2),
        goal: 'at most 2',
      },
      {
        what: 'Frames over 16.7 ms while its transcript scrolls, against 100 plain lines',
        value: `${percent(long)} / ${percent(plain)}`,
        goal: '0% / 0%',
      },
    ];
  } finally {
    await page.context().close();
    await service.close();
    await rm(folder, { recursive: true });
  }
}

/** Opens a moment from the timeline, and gives the work until its summary and its transcript can be read. */
async function open(browser: Browser, page: Page, title: string): Promise<number> {
  await page.goto(new URL('/timeline', page.url()).href);
  const row = page.getByRole('main').getByText(title, { exact: true });
  await row.waitFor();
  await page.waitForLoadState('networkidle');
  await browser.startTracing(page, { categories: ['toplevel'] });
  await row.click();
  // These are found without much work for the page.
  await page.locator('[data-summary-kind]:not([aria-hidden] *)').first().waitFor();
  await page.locator('[role=tab]').nth(1).click();
  await page.locator(line).first().waitFor();
  const tasks = tasksIn(await browser.stopTracing());
  return tasks.reduce((sum, task) => sum + task, 0);
}
