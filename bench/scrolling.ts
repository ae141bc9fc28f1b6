import type { Page } from '@playwright/test';

const steps = 600;
const slowDown = 4;
/** The time between two frames on a screen with 60 frames per second. */
const frameMs = 1000 / 60;

/** Returns the share of frames that a page misses during `work`, on a processor that is slowed down four times. */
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

/** Returns the share of missed frames while the scroll container of an element scrolls up and down. */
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
