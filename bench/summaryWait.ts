/*
 * Times two waits as a user sees them: from stopping a recording to its button, and from a click
 * on the conversation to its summary. Each run records, stops, opens the timeline, times a plain
 * request and then opens the conversation. Dividing by the plain request turns milliseconds into a
 * number of round trips, more or less.
 */
import type { Browser, Page } from '@playwright/test';
import { median, type Measurement } from './measure.ts';
import { openRecordingPage, startRecording, stopRecording } from './recordingPage.ts';
import { withService } from './withService.ts';

const runs = 5;
const title = 'Evening class: how tides work';
const recordedMs = 3000;
/**
 * A throughput of -1 means no limit, so only the latency slows the requests.
 */
const line = { offline: false, latency: 100, downloadThroughput: -1, uploadThroughput: -1 };

/** Returns how many milliseconds after the next click an element is visible whose text starts with `beginning`. */
async function delayTo(page: Page, selector: string, beginning = ''): Promise<number> {
  // Callers must start this before the click and await it afterwards; awaiting it first would wait
  // forever. Listening in the capture phase on the window notices the click before the handlers of
  // the page can stop it.
  const since = await page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const options = { once: true, capture: true };
        addEventListener('click', ({ timeStamp }) => resolve(timeStamp), options);
      }),
  );
  // Gives `false` until an element matches, then the time in the page. That time and the
  // `timeStamp` of the click share one origin, so a click at 1,200 and a match at 1,950 give 750
  // ms. The page must not be loaded anew in between.
  const seen = await page.waitForFunction(
    ([wanted, words]) =>
      [...document.querySelectorAll(wanted!)].some(
        (each) =>
          each.textContent.startsWith(words!) && each.checkVisibility({ visibilityProperty: true }),
      ) && performance.now(),
    [selector, beginning],
  );
  return Number(await seen.jsonValue()) - since;
}

const bareRequest = (page: Page) =>
  page.evaluate(async () => {
    // Runs inside the page, so the emulated latency applies here, too. `no-store` keeps the cache
    // from answering.
    const since = performance.now();
    await (await fetch('/api/v1/auth/config', { cache: 'no-store' })).text();
    return performance.now() - since;
  });

/**
 * Measures how long a user waits for a summary on a connection with a latency of 100 ms, as a multiple of one plain
 * request.
 */
export const measureSummaryWait = (browser: Browser): Promise<Measurement[]> =>
  withService(async (service) => {
    const page = await openRecordingPage(browser, service);
    const tools = await page.context().newCDPSession(page);
    await tools.send('Network.emulateNetworkConditions', line);
    const home = page.url();
    const waits: Record<'bare' | 'opened' | 'stopped', number>[] = [];
    for (let run = 0; run < runs; run += 1) {
      await startRecording(page);
      await page.waitForTimeout(recordedMs);
      const way = delayTo(page, 'main button', 'View');
      await stopRecording(page);
      const stopped = await way;

      await page.goto(new URL('/timeline', home).href);
      const row = page.getByRole('main').getByText(title, { exact: true });
      await row.waitFor();
      // Requests that are still running would disturb both the plain request and the opening.
      await page.waitForLoadState('networkidle');
      const bare = await bareRequest(page);
      const summary = delayTo(page, '[data-summary-kind]');
      await row.click();
      waits.push({ bare, stopped, opened: await summary });
      await page.goto(home);
    }
    await page.context().close();
    // Medians of 300 ms for the opening and 120 ms for the plain request give 2.5.
    const against = (way: 'opened' | 'stopped') =>
      median(waits.map((each) => each[way])) / median(waits.map(({ bare }) => bare));
    return [
      {
        what: 'Time from the click on a conversation to its summary, in durations of one request',
        value: against('opened').toFixed(1),
        goal: 'at most 3',
      },
      {
        what: 'Time from the end of a recording to its “View” button, in durations of one request',
        value: against('stopped').toFixed(1),
        goal: 'at most 5',
      },
    ];
  });
