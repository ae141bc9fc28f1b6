import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from '@playwright/test';
import { type Measurement, percent } from './measure.ts';
import { missedInScroll } from './scrolling.ts';
import { servePage } from './servePage.ts';

/** Whether a list of any length scrolls like a short one. */
export async function measureLists(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const lists = await servePage('bench/lists', folder);
  try {
    const plain = await scrollThrough(browser, lists.address);
    const windowed = await scrollThrough(browser, `${lists.address}?windowed`);
    return [
      {
        what: 'Missed frames while 10,000 rows scroll, 4 times slower, against 100 plain rows',
        value: `${percent(windowed)} / ${percent(plain)}`,
        goal: '0% / 0%',
      },
    ];
  } finally {
    await lists.close();
    await rm(folder, { recursive: true });
  }
}

async function scrollThrough(browser: Browser, address: string): Promise<number> {
  const page = await browser.newPage();
  await page.goto(address);
  await page.locator('section').first().waitFor();
  const missed = await missedInScroll(page, 'section');
  await page.close();
  return missed;
}
