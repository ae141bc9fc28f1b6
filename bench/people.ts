/*
 * Compares how many frames are missed while the pointer circles over a graph of 10 people and over
 * one of 500. The runs follow one another, each in a page of its own, and end up in a single row
 * with the larger graph first.
 */
import type { Browser } from '@playwright/test';
import { type Measurement, percent } from './measure.ts';
import { missedFrames } from './scrolling.ts';
import { withPage } from './withPage.ts';

/**
 * The angle reaches 600 / 25 = 24 radians, which is nearly four turns.
 */
const moves = 600;

/** Measures whether the graph of 500 people follows the pointer without missing frames. */
export const measurePeople = (browser: Browser): Promise<Measurement[]> =>
  withPage('bench/people', async (address) => {
    const few = await missedFramesAmong(browser, `${address}?10`);
    const many = await missedFramesAmong(browser, `${address}?500`);
    return [
      {
        what: 'Missed frames while the pointer moves over 500 people, 4 times slower, against 10',
        value: `${percent(many)} / ${percent(few)}`,
        goal: 'at most 5% / 0%',
      },
    ];
  });

async function missedFramesAmong(browser: Browser, address: string): Promise<number> {
  const page = await browser.newPage({ viewport: { width: 1280, height: 900 } });
  await page.goto(address);
  const graph = (await page.locator('.vl-people-graph').boundingBox())!;
  const missed = await missedFrames(page, async () => {
    for (let move = 0; move < moves; move += 1) {
      // Move in circles that grow and shrink, so that the pointer crosses all rings.
      const reach = (0.22 + 0.2 * Math.abs(Math.sin(move / 40))) * graph.width;
      // The reach lies between 0.22 and 0.42 of the width: on a graph 800 pixels wide, 176 to 336
      // pixels from the centre.
      await page.mouse.move(
        graph.x + graph.width / 2 + reach * Math.cos(move / 25),
        graph.y + graph.height / 2 + reach * Math.sin(move / 25),
      );
    }
  });
  await page.close();
  return missed;
}
