/*
 * Compares the sign-in page with an almost empty page, each opened in a fresh browser context. The
 * time is given as a ratio of two medians, so that the speed of the machine largely cancels out.
 * Script sizes are given as they are, in units of 1,000 bytes.
 */
import type { Browser } from '@playwright/test';
import { median, type Measurement } from './measure.ts';
import { shows, takesTyping, visit } from './visit.ts';
import { withPage } from './withPage.ts';
import { withService } from './withService.ts';

const runs = 7;

/** Measures a first visit: the script and main-thread time of the sign-in page, and the script of the landing page. */
export const measureStartUp = (browser: Browser): Promise<Measurement[]> =>
  withService(({ address }) =>
    withPage('bench/empty', async (emptyPage) => {
      const visits = [];
      // The two pages take turns, so a slow phase of the machine affects both sides of the ratio.
      for (let run = 0; run < runs; run += 1) {
        const empty = await visit(browser, emptyPage, takesTyping);
        visits.push({ empty, signIn: await visit(browser, `${address}/login`, takesTyping) });
      }
      // One visit is enough here, because only the script size is used and no time.
      const landing = await visit(browser, `${address}/info`, shows('#root h1'));
      // This counts scripts that load after the form is ready, too, while the landing page counts
      // only those before.
      const kilobytes = median(visits.map(({ signIn }) => signIn.scriptBytes)) / 1000;
      const ratio =
        median(visits.map(({ signIn }) => signIn.busySeconds)) /
        median(visits.map(({ empty }) => empty.busySeconds));
      return [
        {
          what: 'Compressed script of the sign-in page',
          value: `${kilobytes.toFixed(0)} KB`,
          goal: 'at most 250 KB',
        },
        {
          what: 'Main-thread time until the sign-in form accepts typing, against an empty page',
          value: ratio.toFixed(2),
          goal: 'at most 2.7',
        },
        {
          what: 'Compressed script until the landing page shows',
          value: `${(landing.scriptBytesBefore / 1000).toFixed(0)} KB`,
          goal: 'at most 265 KB',
        },
      ];
    }),
  );
