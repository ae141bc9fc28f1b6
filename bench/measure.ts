import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, CDPSession, Page } from '@playwright/test';
import type { JourneyService } from '../journeys/support/service.ts';

export interface Bench {
  browser: Browser;
  service: JourneyService;
  /** Address of the small pages in `bench/pages`, which only need the name of a page, such as `?empty`. */
  pages: string;
}

/** A line of the result: a figure of the client, beside that of something simpler. */
export interface Row {
  what: string;
  value: number;
  reference: string;
  referenceValue: number;
  unit: 'ms' | 'KB';
}

export function printRow({ what, value, reference, referenceValue, unit }: Row): void {
  const figure = (number: number) => `${number.toFixed(number < 10 ? 1 : 0)} ${unit}`.padStart(9);
  console.log(
    `${what.padEnd(66)}${figure(value)}   ${reference.padEnd(28)}${figure(referenceValue)}`,
  );
}

const runs = 5;

const median = (values: number[]) =>
  values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)]!;

/** Measures the client and something simpler in turns, and returns the median of each. */
export async function compare(
  measure: () => Promise<number>,
  measureReference: () => Promise<number>,
): Promise<Pick<Row, 'value' | 'referenceValue'>> {
  const values: number[] = [];
  const referenceValues: number[] = [];
  for (let run = 0; run < runs; run += 1) {
    values.push(await measure());
    referenceValues.push(await measureReference());
  }
  return { value: median(values), referenceValue: median(referenceValues) };
}

async function workSoFar(tools: CDPSession): Promise<number> {
  const { metrics } = await tools.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
}

/**
 * Returns how long the main thread of a page works during `act`, in milliseconds of processor time. Unlike the time that
 * passes, this hardly depends on the other work of the machine.
 */
export async function workDuring(page: Page, act: () => Promise<unknown>): Promise<number> {
  const tools = await page.context().newCDPSession(page);
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const before = await workSoFar(tools);
  await act();
  const work = (await workSoFar(tools)) - before;
  await tools.detach();
  return work;
}

/** Waits until an element is shown. Checks each frame, so that the page does little work after that. */
export const untilShown = (page: Page, selector: string) =>
  page.waitForFunction((wanted) => document.querySelector(wanted), selector);

const frames = 300;

/** Scrolls the list around an element up and down, and returns the work for each frame. */
export async function workOfFrame(page: Page, selector: string): Promise<number> {
  // Wait until the page has loaded everything.
  await wait(3000);
  const scroll = () =>
    page.evaluate(
      async ([inside, count]) => {
        let list = document.querySelector(inside)!;
        while (!/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement!;
        let step = 120;
        for (let frame = 0; frame < count; frame += 1) {
          await new Promise(requestAnimationFrame);
          const before = list.scrollTop;
          list.scrollTop += step;
          if (list.scrollTop === before) step = -step;
        }
      },
      [selector, frames] as const,
    );
  return (await workDuring(page, scroll)) / frames;
}
