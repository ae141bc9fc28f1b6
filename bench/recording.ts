import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { WebSocketServer } from 'ws';
import { record } from '../journeys/support/recordingUser.ts';
import { type Bench, compare, type Row, workDuring } from './measure.ts';

const measuredSeconds = 10;

/** Measures the work for each second of a recording, beside a page that does only what every recording needs. */
export async function measureRecording({ browser, service, pages }: Bench): Promise<Row[]> {
  const listener = new WebSocketServer({ host: '127.0.0.1', port: 0 });
  await once(listener, 'listening');
  const { port } = listener.address() as AddressInfo;
  const barePage = await browser.newPage();
  await barePage.goto(`${pages}?recorder=${port}`);
  const page = await browser.newPage({ locale: 'en-US' });
  // Both pages are busy with other things at first.
  await record(page, service, 30);

  const measure = async (recordingPage: typeof page) =>
    (await workDuring(recordingPage, () => wait(measuredSeconds * 1000))) / measuredSeconds;
  const work = await compare(
    () => measure(page),
    () => measure(barePage),
  );
  await page.close();
  await barePage.close();
  listener.close();
  return [{ what: 'Recording: a second', ...work, reference: 'a bare recorder', unit: 'ms' }];
}
