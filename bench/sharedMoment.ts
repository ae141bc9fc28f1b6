import type { Browser } from '@playwright/test';
import { median, type Measurement } from './measure.ts';
import { shows, takesTyping, visit } from './visit.ts';
import { withPage } from './withPage.ts';
import { withService } from './withService.ts';

const runs = 7;
/** Chunks of the client that only signed-in users need. */
const forUsers = /\/(account|home|moment|timeline|chat)-/;

/** 400 kbit/s, like a mobile connection on a train. */
const slowLine = {
  offline: false,
  latency: 150,
  downloadThroughput: 50_000,
  uploadThroughput: 50_000,
};

/** Returns how many seconds a guest with a slow connection waits for the first words. */
async function waitOnSlowLine(browser: Browser, url: string): Promise<number> {
  const page = await browser.newPage({ locale: 'en-US' });
  const tools = await page.context().newCDPSession(page);
  await tools.send('Network.emulateNetworkConditions', slowLine);
  await page.goto(url, { waitUntil: 'commit' });
  await shows('#root h1')(page);
  const waited = await page.evaluate(() => performance.now() / 1000);
  await page.close();
  return waited;
}

/** Measures how much a guest has to load and wait who opens the link of a shared moment for the first time. */
export const measureSharedMoment = (browser: Browser): Promise<Measurement[]> =>
  withService((service) =>
    withPage('bench/empty', async (emptyPage) => {
      const { url } = await service.share('1');
      const visits = [];
      for (let run = 0; run < runs; run += 1) {
        const empty = await visit(browser, emptyPage, takesTyping);
        visits.push({ empty, shared: await visit(browser, url, shows('#root h1')) });
      }
      const kilobytes = median(visits.map(({ shared }) => shared.scriptBytesBefore)) / 1000;
      const ratio =
        median(visits.map(({ shared }) => shared.busySeconds)) /
        median(visits.map(({ empty }) => empty.busySeconds));
      const waits = [];
      for (let run = 0; run < 3; run += 1) waits.push(await waitOnSlowLine(browser, url));
      const needless = visits[0]!.shared.scripts.filter((script) => forUsers.test(script));
      return [
        {
          what: 'Compressed script until the first words of a shared moment',
          value: `${kilobytes.toFixed(0)} KB`,
          goal: 'at most 200 KB',
        },
        {
          what: 'Main-thread time until the first words of a shared moment, against an empty page',
          value: ratio.toFixed(2),
          goal: 'at most 0.9',
        },
        {
          what: 'Time until a guest with a slow connection can read the first words',
          value: `${median(waits).toFixed(1)} s`,
          goal: 'at most 4.5 s',
        },
        {
          what: 'Files that a guest loads although only signed-in users need them',
          value: String(needless.length),
          goal: '0',
        },
      ];
    }),
  );
