import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from '@playwright/test';
import type { Measurement } from './measure.ts';
import { servePage } from './servePage.ts';

const frames = 600;
const slowDown = 4;
/** A screen draws every 16.7 ms; its clock wavers a little. */
const longestFrame = 17;

/** Whether a list of any length scrolls like a short one. */
export async function measureLists(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const lists = await servePage('bench/lists', folder);
  try {
    const plain = await scrollThrough(browser, lists.address);
    const windowed = await scrollThrough(browser, `${lists.address}?windowed`);
    return [
      {
        what: 'Frames over 16.7 ms while 10,000 rows scroll, against 100 plain rows',
        value: `${percent(windowed)} / ${percent(plain)}`,
        goal: '0% / 0%',
      },
    ];
  } finally {
    await lists.close();
    await rm(folder, { recursive: true });
  }
}

const percent = (share: number) => `${(share * 100).toFixed(0)}%`;

/** The share of late frames while a list scrolls to and fro on a slowed machine. */
async function scrollThrough(browser: Browser, address: string): Promise<number> {
  const page = await browser.newPage();
  const tools = await page.context().newCDPSession(page);
  await page.goto(address);
  await page.locator('section').first().waitFor();
  await tools.send('Emulation.setCPUThrottlingRate', { rate: slowDown });
  const times = await page.evaluate(async (count) => {
    const list = document.getElementById('root')!;
    const drawn: number[] = [];
    let step = 120;
    while (drawn.length < count) {
      drawn.push(await new Promise(requestAnimationFrame));
      const before = list.scrollTop;
      list.scrollTop += step;
      if (list.scrollTop === before) step = -step;
    }
    return drawn;
  }, frames);
  await page.close();
  const late = times.filter((time, index) => index > 0 && time - times[index - 1]! > longestFrame);
  return late.length / (frames - 1);
}
