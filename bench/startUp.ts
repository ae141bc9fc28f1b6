import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from '@playwright/test';
import { startService } from '../service/service.ts';
import { median, type Measurement } from './measure.ts';
import { servePage } from './servePage.ts';
import { takesTyping, visit } from './visit.ts';

const runs = 7;

/** What a first visit costs: the script that the sign-in page loads, and the work until its form takes typing. */
export async function measureStartUp(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const service = await startService({ data: join(folder, 'data'), port: 0 });
  const emptyPage = await servePage('bench/empty', join(folder, 'empty'));
  const signInPage = `http://localhost:${service.port}/login`;
  try {
    const visits = [];
    for (let run = 0; run < runs; run += 1) {
      const empty = await visit(browser, emptyPage.address, takesTyping);
      visits.push({ empty, signIn: await visit(browser, signInPage, takesTyping) });
    }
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
    ];
  } finally {
    await service.close();
    await emptyPage.close();
    await rm(folder, { recursive: true });
  }
}
