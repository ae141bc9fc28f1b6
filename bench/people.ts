import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import tailwindcss from '@tailwindcss/vite';
import type { Browser } from '@playwright/test';
import { textTables } from '../tools/plugins/textTables.ts';
import { type Measurement, percent } from './measure.ts';
import { missedFrames } from './scrolling.ts';
import { servePage } from './servePage.ts';

const moves = 600;

/** Whether the graph of 500 people follows the pointer. */
export async function measurePeople(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const people = await servePage('bench/people', folder, [tailwindcss(), textTables()]);
  try {
    const few = await missedFramesAmong(browser, `${people.address}?10`);
    const many = await missedFramesAmong(browser, `${people.address}?500`);
    return [
      {
        what: 'Missed frames while the pointer moves over 500 people, 4 times slower, against 10',
        value: `${percent(many)} / ${percent(few)}`,
        goal: 'at most 5% / 0%',
      },
    ];
  } finally {
    await people.close();
    await rm(folder, { recursive: true });
  }
}

async function missedFramesAmong(browser: Browser, address: string): Promise<number> {
  const page = await browser.newPage({ viewport: { width: 1280, height: 900 } });
  await page.goto(address);
  const graph = (await page.locator('.vl-people-graph').boundingBox())!;
  const missed = await missedFrames(page, async () => {
    for (let move = 0; move < moves; move += 1) {
      // Around all rings, out and in again.
      const reach = (0.22 + 0.2 * Math.abs(Math.sin(move / 40))) * graph.width;
      await page.mouse.move(
        graph.x + graph.width / 2 + reach * Math.cos(move / 25),
        graph.y + graph.height / 2 + reach * Math.sin(move / 25),
      );
    }
  });
  await page.close();
  return missed;
}
