import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, Page } from '@playwright/test';
import { untilFilmed } from '../journeys/support/untilFilmed.ts';
import { startService } from '../service/service.ts';
import { textTables } from '../tools/plugins/textTables.ts';
import { type Measurement, percent } from './measure.ts';
import { hide, launchAlone, processorShare } from './processorShare.ts';
import { openPage } from './recordingPage.ts';
import { servePage } from './servePage.ts';

const settledMs = 15_000;
const countedSeconds = 10;

/** Takes the pieces of a live picture, and keeps nothing. */
async function openSink() {
  const sink = createServer((request, response) => {
    request.resume();
    for (const allowed of ['Origin', 'Methods', 'Headers'])
      response.setHeader(`Access-Control-Allow-${allowed}`, allowed === 'Methods' ? 'PUT' : '*');
    request.on('end', () => response.end());
  }).listen(0, '127.0.0.1');
  await once(sink, 'listening');
  const { port } = sink.address() as AddressInfo;
  return { address: `http://127.0.0.1:${port}`, close: () => sink.close() };
}

/** Broadcasts the camera and a screen from the console. */
async function broadcast(page: Page, address: string): Promise<void> {
  const answer = await fetch(`${address}/api/v1/conferences/harbour-day/sessions`);
  const { sessions } = (await answer.json()) as {
    sessions: { sessions: { sessionId: string; title: string }[] };
  };
  const { sessionId } = sessions.sessions.find(({ title }) => title.startsWith('Build a tide'))!;
  await page.goto(`${address}/meetings/harbour-day/manage/sessions/${sessionId}/live`);
  for (const name of ['Start broadcast', 'Camera off', 'Share screen'])
    await page.getByRole('button', { name }).click({ timeout: 60_000 });
  await page.getByRole('button', { name: 'Stop sharing' }).waitFor();
}

/** How many seconds later than the organizer a guest sees that the camera is turned off or on. */
async function measureDelay(page: Page, guest: Page): Promise<number> {
  await guest.goto(
    page
      .url()
      .replace('/manage/', '/')
      .replace(/\/live$/, ''),
  );
  await guest.getByRole('button', { name: 'Join live' }).click();
  await page.getByRole('button', { name: 'Stop sharing' }).click();
  const videos = [page.locator('.vl-publisher-preview video'), guest.locator('video')];
  await untilFilmed(videos[1]!, true);
  let longest = 0;
  for (const [button, isOn] of [
    ['Camera on', false],
    ['Camera off', true],
  ] as const) {
    await page.getByRole('button', { name: button }).click();
    const [sentAt, seenAt] = await Promise.all(videos.map((video) => untilFilmed(video, isOn)));
    longest = Math.max(longest, seenAt! - sentAt!);
  }
  return longest / 1000;
}

/** What a broadcast of camera and screen costs, and whether it is whole while the organizer does something else. */
export async function measureBroadcast(browser: Browser): Promise<Measurement[]> {
  const data = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const service = await startService({ data, port: 0 });
  const sink = await openSink();
  const barePage = await servePage(
    join(import.meta.dirname, 'broadcast'),
    join(data, 'broadcast'),
    [textTables()],
  );
  const [application, reference] = await Promise.all([launchAlone(), launchAlone()]);
  try {
    await reference.drive(async (context) => {
      const page = await context.newPage();
      await page.goto(`${barePage.address}#${sink.address}`);
      await page.waitForFunction(() => document.title === 'Broadcasting');
    });
    await application.drive(async (context) => {
      const page = await openPage({ newContext: async () => context }, service.port);
      await broadcast(page, `http://localhost:${service.port}`);
    });
    await wait(settledMs);
    const share = await processorShare(application.browser, reference.browser);
    let program = { pictures: 0, heard: 0 };
    await reference.drive(async (context) => {
      await hide(context);
      program = await context
        .pages()
        .at(-1)!
        .evaluate((seconds) => {
          const { countProgram } = globalThis as unknown as {
            countProgram: (seconds: number) => Promise<typeof program>;
          };
          return countProgram(seconds);
        }, countedSeconds);
    });
    let delay = 0;
    await application.drive(async (context) => {
      const guest = await browser.newPage({ locale: 'en-US' });
      delay = await measureDelay(context.pages().at(-1)!, guest);
      await guest.close();
    });
    return [
      {
        what: 'Processor time of a broadcast, against a bare page with the same mixer and encoder',
        value: share.toFixed(2),
        goal: 'at most 1.3',
      },
      {
        what: 'Pictures a second that this mixer gives in a window that nobody sees',
        value: program.pictures.toFixed(1),
        goal: 'at least 23.5',
      },
      {
        what: 'Sound that it gives there',
        value: percent(program.heard),
        goal: '100%',
      },
      {
        what: 'Until a guest sees what an organizer shows',
        value: `${delay.toFixed(1)} s`,
        goal: 'at most 4 s',
      },
    ];
  } finally {
    await Promise.all([application.browser.close(), reference.browser.close()]);
    sink.close();
    await Promise.all([service.close(), barePage.close()]);
    await rm(data, { recursive: true, maxRetries: 10 });
  }
}
