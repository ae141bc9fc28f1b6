/*
 * Visits an empty page, the record page and the page of a moment several times, and reports
 * medians. Times are given as a ratio to the empty page, which takes out much of the speed of the
 * machine; the amount of script is absolute. The service's data is seeded with one long moment,
 * whose id is looked up through the API before the visits begin.
 */
import type { Browser } from '@playwright/test';
import { seedMoment } from './seedMoment.ts';
import { median, type Measurement } from './measure.ts';
import { shows, takesTyping, visit } from './visit.ts';
import { withPage } from './withPage.ts';
import { withService } from './withService.ts';

type Visit = Awaited<ReturnType<typeof visit>>;

const runs = 5;
const title = 'An afternoon in the workshop';

/** Measures how much script and main-thread time the record page and the page of a moment need with an empty cache. */
export const measureFirstPages = (browser: Browser): Promise<Measurement[]> =>
  withService(
    (service) =>
      withPage('bench/empty', async (emptyPage) => {
        // Each visit signs in with a session of its own, and ends when `selector` is shown.
        const open = async (path: string, selector: string) => {
          const { refreshToken } = await service.newSession();
          return visit(browser, service.address + path, shows(selector), refreshToken);
        };
        const { accessToken } = await service.newSession();
        const answer = await fetch(`${service.address}/api/v1/moments?query=${title}`, {
          headers: { Authorization: `Bearer ${accessToken}` },
        });
        // The id is assigned during seeding, so the moment has to be found by its title. The
        // search must return it first.
        const { moments } = (await answer.json()) as { moments: { id: string }[] };
        const visits: Record<'empty' | 'home' | 'moment', Visit>[] = [];
        // Visits the three pages in turn, one after the other, so that a slow phase of the machine
        // affects all of them and not just one.
        for (let run = 0; run < runs; run += 1) {
          visits.push({
            empty: await visit(browser, emptyPage, takesTyping),
            home: await open('/', 'main [aria-label="Start recording"]'),
            moment: await open(`/moments/${moments[0]!.id}`, 'main [data-summary-kind]'),
          });
        }
        // Takes the median for each page before dividing. Medians of 0.6 s and 0.2 s give "3.00".
        const busy = (page: keyof (typeof visits)[0]) =>
          median(visits.map((each) => each[page].busySeconds));
        const kilobytes = median(visits.map(({ home }) => home.scriptBytesBefore)) / 1000;
        return [
          {
            what: 'Compressed script until the record page can be used',
            value: `${kilobytes.toFixed(0)} KB`,
            goal: 'at most 450 KB',
          },
          {
            what: 'Main-thread time until the record page can be used, against an empty page',
            value: (busy('home') / busy('empty')).toFixed(2),
            goal: 'at most 3.9',
          },
          {
            what: 'Main-thread time until a moment of 600 lines can be read, against an empty page',
            value: (busy('moment') / busy('empty')).toFixed(2),
            goal: 'at most 6.1',
          },
        ];
      }),
    (data) => seedMoment(data, { title, lines: 600, items: 40 }),
  );
