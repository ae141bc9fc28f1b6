import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from '@playwright/test';
import { startService } from '../service/service.ts';
import { seedMoment } from './seedMoment.ts';
import { median, type Measurement } from './measure.ts';
import { BenchService } from './recordingPage.ts';
import { servePage } from './servePage.ts';
import { shows, takesTyping, visit } from './visit.ts';

type Visit = Awaited<ReturnType<typeof visit>>;

const runs = 5;
const title = 'An afternoon in the workshop';

/** What a signed-in user waits for with nothing in the browser's cache: the recording home, and a moment. */
export async function measureFirstPages(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const data = join(folder, 'data');
  // Its first start makes the sample account.
  await (await startService({ data, port: 0 })).close();
  seedMoment(data, { title, lines: 600, items: 40 });
  const service = await startService({ data, port: 0 });
  const emptyPage = await servePage('bench/empty', join(folder, 'empty'));
  const client = new BenchService(`http://localhost:${service.port}`);
  const open = async (path: string, selector: string) => {
    const { refreshToken } = await client.newSession();
    return visit(browser, client.address + path, shows(selector), refreshToken);
  };
  try {
    const { accessToken } = await client.newSession();
    const answer = await fetch(`${client.address}/api/v1/moments?query=${title}`, {
      headers: { Authorization: `Bearer ${accessToken}` },
    });
    const { moments } = (await answer.json()) as { moments: { id: string }[] };
    const visits: Record<'empty' | 'home' | 'moment', Visit>[] = [];
    for (let run = 0; run < runs; run += 1) {
      visits.push({
        empty: await visit(browser, emptyPage.address, takesTyping),
        home: await open('/', 'main [aria-label="Start recording"]'),
        moment: await open(`/moments/${moments[0]!.id}`, 'main [data-summary-kind]'),
      });
    }
    const busy = (page: keyof (typeof visits)[0]) =>
      median(visits.map((each) => each[page].busySeconds));
    const kilobytes = median(visits.map(({ home }) => home.scriptBytesBefore)) / 1000;
    return [
      {
        what: 'Compressed script until the recording home can be used',
        value: `${kilobytes.toFixed(0)} KB`,
        goal: 'at most 300 KB',
      },
      {
        what: 'Main-thread time until then, against an empty page',
        value: (busy('home') / busy('empty')).toFixed(2),
        goal: 'at most 3',
      },
      {
        what: 'Main-thread time until a moment of 600 lines can be read, against an empty page',
        value: (busy('moment') / busy('empty')).toFixed(2),
        goal: 'at most 5',
      },
    ];
  } finally {
    await service.close();
    await emptyPage.close();
    await rm(folder, { recursive: true });
  }
}
