import { mkdtemp, rm } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { BrowserContext } from '@playwright/test';
import { WebSocketServer } from 'ws';
import { startService } from '../service/service.ts';
import type { Measurement } from './measure.ts';
import { hide, launchAlone, processorShare } from './processorShare.ts';
import { openRecordingPage, startRecording } from './recordingPage.ts';
import { servePage } from './servePage.ts';

/** A page that has just opened, or is hidden since a moment ago, is still busy with that: it clears its memory. */
const settledMs = 40_000;

/** How much a recording asks of the battery, against a page that does only what no recording can do without. */
export async function measureBattery(minutes: number): Promise<Measurement[]> {
  const data = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const service = await startService({ data, port: 0 });
  const barePage = await servePage(join(import.meta.dirname, 'recorder'), join(data, 'recorder'));
  const listener = new WebSocketServer({ host: '127.0.0.1', port: 0 });
  const [application, reference] = await Promise.all([launchAlone(), launchAlone()]);
  try {
    const share = () => processorShare(application.browser, reference.browser);
    const { port } = listener.address() as AddressInfo;
    await reference.drive((context) => recordBarely(context, `${barePage.address}#${port}`));
    await application.drive(async (context) => {
      const page = await openRecordingPage({ newContext: async () => context }, service.port);
      await startRecording(page);
    });
    await wait(settledMs);
    const first = await share();
    await wait(minutes * 60_000);
    const last = await share();
    await application.drive(hide);
    await wait(settledMs);
    const unseen = await share();
    const row = (what: string, value: number, goal: string) => ({
      what: `Processor time of a recording ${what}, against a page that does only what it must`,
      value: value.toFixed(2),
      goal,
    });
    return [
      row('that is seen', first, 'at most 1.6'),
      row(`${minutes} minutes later`, last, 'at most 1.6'),
      row('that nobody sees', unseen, 'at most 1.25'),
    ];
  } finally {
    await Promise.all([application.browser.close(), reference.browser.close()]);
    listener.close();
    await Promise.all([service.close(), barePage.close()]);
    await rm(data, { recursive: true });
  }
}

async function recordBarely(context: BrowserContext, address: string): Promise<void> {
  const page = await context.newPage();
  await page.goto(address);
  await page.waitForFunction(() => document.title === 'Recording');
}
