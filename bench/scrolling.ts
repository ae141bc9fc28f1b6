import type { Browser, Page } from '@playwright/test';
import { workOfFrames } from './tasks.ts';

const frames = 600;
const slowDown = 4;
/** A screen draws every 16.7 ms. */
const frameMs = 16.7;

/** The share of the frames that would be late on a slow machine, while something is done to the page. */
export async function lateShare(
  browser: Browser,
  page: Page,
  work: () => Promise<void>,
): Promise<number> {
  await browser.startTracing(page, { categories: ['toplevel', 'benchmark'] });
  await work();
  const worked = workOfFrames(await browser.stopTracing());
  return worked.filter((time) => time * slowDown > frameMs).length / worked.length;
}

/** The share of late frames while what holds the element scrolls to and fro. */
export const lateFrames = (browser: Browser, page: Page, selector: string): Promise<number> =>
  lateShare(browser, page, () =>
    page.evaluate(
      async ([inside, count]) => {
        let scroller = document.querySelector(inside)!;
        while (!/auto|scroll/.test(getComputedStyle(scroller).overflowY)) {
          scroller = scroller.parentElement!;
        }
        let step = 120;
        for (let frame = 0; frame < count; frame += 1) {
          await new Promise(requestAnimationFrame);
          const before = scroller.scrollTop;
          scroller.scrollTop += step;
          if (scroller.scrollTop === before) step = -step;
        }
      },
      [selector, frames] as const,
    ),
  );
