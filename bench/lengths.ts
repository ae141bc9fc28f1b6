import type { Browser, Locator, Page } from '@playwright/test';
import { median, type Measurement, percent } from './measure.ts';
import { openPage } from './recordingPage.ts';
import { missedInScroll } from './scrolling.ts';
import { tasksIn } from './tasks.ts';
import { withService } from './withService.ts';

const runs = 5;
const scrollRuns = 3;

interface Compared<Thing extends { title: string }> {
  short: Thing;
  long: Thing;
  /** The thing whose scrolling is compared with that of `long`. */
  plain: Thing;
  /** Adds the thing to the sample account. Runs before the service starts. */
  seed: (folder: string, thing: Thing) => void;
  /** The path of the page that lists the things. */
  list: string;
  entry: (page: Page, title: string) => Locator;
  /** Waits until the opened thing can be read. */
  read: (page: Page) => Promise<void>;
  /** The selector of the rows that scroll. */
  row: string;
  opening: string;
  scrolling: string;
}

/** Measures whether a long thing, such as a moment or a thread, opens and scrolls like a short one. */
export const compareLengths = <Thing extends { title: string }>(
  browser: Browser,
  { short, long, plain, seed, list, entry, read, row, opening, scrolling }: Compared<Thing>,
): Promise<Measurement[]> =>
  withService(
    async (service) => {
      const page = await openPage(browser, service);

      /**
       * Opens a thing from the list, and returns how many milliseconds of processor time this takes until the thing can
       * be read.
       */
      async function open({ title }: Thing): Promise<number> {
        await page.goto(new URL(list, page.url()).href);
        const listed = entry(page, title);
        await listed.waitFor();
        await page.waitForLoadState('networkidle');
        await browser.startTracing(page, { categories: ['toplevel'] });
        await listed.click();
        await read(page);
        const tasks = tasksIn(await browser.stopTracing());
        return tasks.reduce((sum, task) => sum + task, 0);
      }

      const openings = [];
      for (let run = 0; run < runs; run += 1) {
        openings.push({ short: await open(short), long: await open(long) });
      }
      const ratio =
        median(openings.map((each) => each.long)) / median(openings.map((each) => each.short));
      const scrolls = [];
      for (let run = 0; run < scrollRuns; run += 1) {
        await open(long);
        const missed = await missedInScroll(page, row);
        await open(plain);
        scrolls.push({ missed, missedPlain: await missedInScroll(page, row) });
      }
      const missed = median(scrolls.map((each) => each.missed));
      const missedPlain = median(scrolls.map((each) => each.missedPlain));
      await page.context().close();
      return [
        { what: opening, value: ratio.toFixed(2), goal: 'at most 2' },
        {
          what: scrolling,
          value: `${percent(missed)} / ${percent(missedPlain)}`,
          goal: 'up to 1% more',
        },
      ];
    },
    (data) => new Set([short, plain, long]).forEach((thing) => seed(data, thing)),
  );
