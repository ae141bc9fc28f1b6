import type { Page } from '@playwright/test';

const steps = 600;
const slowDown = 4;
/** A screen draws every 16.7 ms. */
const frameMs = 1000 / 60;

/** The share of the frames that a page misses on a machine four times slower, while something is done to it. */
export async function missedFrames(page: Page, work: () => Promise<void>): Promise<number> {
  const tools = await page.context().newCDPSession(page);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: slowDown });
  const drawn = await page.evaluateHandle(() => {
    const times: number[] = [];
    void (async () => {
      for (;;) times.push(await new Promise(requestAnimationFrame));
    })();
    return times;
  });
  await work();
  const times = await drawn.jsonValue();
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  const due = Math.round((times.at(-1)! - times[0]!) / frameMs) + 1;
  return (due - times.length) / due;
}

/** The share of missed frames while what holds the element scrolls to and fro. */
export const missedInScroll = (page: Page, selector: string): Promise<number> =>
  missedFrames(page, () =>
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
      [selector, steps] as const,
    ),
  );
