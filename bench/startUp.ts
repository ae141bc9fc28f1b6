import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from '@playwright/test';
import { startService } from '../service/service.ts';
import { median, type Measurement } from './measure.ts';
import { servePage } from './servePage.ts';
import { shows, takesTyping, visit } from './visit.ts';

const runs = 7;

/**
 * What a first visit costs: the script that the sign-in page loads, the work until its form takes typing, and what the
 * landing page loads before it shows.
 */
export async function measureStartUp(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const service = await startService({ data: join(folder, 'data'), port: 0 });
  const emptyPage = await servePage('bench/empty', join(folder, 'empty'));
  const address = `http://localhost:${service.port}`;
  try {
    const visits = [];
    for (let run = 0; run < runs; run += 1) {
      const empty = await visit(browser, emptyPage.address, takesTyping);
      visits.push({ empty, signIn: await visit(browser, `${address}/login`, takesTyping) });
    }
    const landing = await visit(browser, `${address}/info`, shows('#root h1'));
    const kilobytes = median(visits.map(({ signIn }) => signIn.scriptBytes)) / 1000;
    const ratio =
      median(visits.map(({ signIn }) => signIn.busySeconds)) /
      median(visits.map(({ empty }) => empty.busySeconds));
    return [
      {
        what: 'Compressed script of the sign-in page',
        value: `${kilobytes.toFixed(0)} KB`,
        goal: 'at most 155 KB',
      },
      {
        what: 'Main-thread time until its form takes typing, against an empty page',
        value: ratio.toFixed(2),
        goal: 'at most 2.1',
      },
      {
        what: 'Compressed script until the landing page shows',
        value: `${(landing.scriptBytesBefore / 1000).toFixed(0)} KB`,
        goal: 'at most 200 KB',
      },
    ];
  } finally {
    await service.close();
    await emptyPage.close();
    await rm(folder, { recursive: true });
  }
}
