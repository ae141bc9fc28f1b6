/*
 * Compares a broadcast in the application with a bare page that broadcasts to a local server, each
 * in its own browser. The order matters: the processor share is read while both windows are
 * visible and no guest has joined, then the bare page is hidden to count its pictures and sound,
 * and last a guest in a third browser measures the delay. Callbacks given to `drive` hand their
 * results out through variables declared around them.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, Page } from '@playwright/test';
import { untilFilmed } from '../journeys/support/untilFilmed.ts';
import { type Measurement, percent } from './measure.ts';
import { hide, launchAlone, processorShare } from './processorShare.ts';
import { openPage } from './recordingPage.ts';
import { withPage } from './withPage.ts';
import { withService } from './withService.ts';

const settledMs = 15_000;
const countedSeconds = 10;

/** Starts a server that accepts the segments of a broadcast and discards them. */
async function openSink() {
  const sink = createServer((request, response) => {
    // Lets the body flow away unread. Without a consumer the request would not reach its `end`
    // event, and the sender would wait for a response in vain.
    request.resume();
    // The page that sends has another origin than this server, so the browser demands these
    // headers, also on the preflight request that precedes a `PUT`.
    for (const allowed of ['Origin', 'Methods', 'Headers'])
      response.setHeader(`Access-Control-Allow-${allowed}`, allowed === 'Methods' ? 'PUT' : '*');
    request.on('end', () => response.end());
  }).listen(0, '127.0.0.1');
  // The port is known only once the server listens; before that, `address()` returns null.
  await once(sink, 'listening');
  const { port } = sink.address() as AddressInfo;
  return { address: `http://127.0.0.1:${port}`, close: () => sink.close() };
}

/** Starts a broadcast in the console, with the camera and a shared screen. */
async function broadcast(page: Page, session: string): Promise<void> {
  // Turns a guest's address into the organizer's: `/sessions/7` becomes `/manage/sessions/7/live`.
  await page.goto(`${session.replace('/sessions/', '/manage/sessions/')}/live`);
  // The label of the camera button names its present state, so a click on "Camera off" turns the
  // camera on.
  for (const name of ['Start broadcast', 'Camera off', 'Share screen'])
    await page.getByRole('button', { name }).click({ timeout: 60_000 });
  await page.getByRole('button', { name: 'Stop sharing' }).waitFor();
}

/** Turns the camera off and on again. Returns how many seconds later than the organizer a guest sees the change. */
async function measureDelay(page: Page, guest: Page): Promise<number> {
  // Reverses the step in `broadcast`, from `/manage/sessions/7/live` back to `/sessions/7`.
  await guest.goto(
    page
      .url()
      .replace('/manage/', '/')
      .replace(/\/live$/, ''),
  );
  await guest.getByRole('button', { name: 'Join live' }).click();
  await page.getByRole('button', { name: 'Stop sharing' }).click();
  const videos = [page.locator('.vl-publisher-preview video'), guest.locator('video')];
  // The guest must see the camera's picture before it is turned off, or the first wait for a
  // missing picture could end too early.
  await untilFilmed(videos[1]!, true);
  let longest = 0;
  for (const [button, isOn] of [
    ['Camera on', false],
    ['Camera off', true],
  ] as const) {
    await page.getByRole('button', { name: button }).click();
    // Both waits begin together, right after the click. If the preview changes at 1,000 ms and the
    // guest's video at 4,500 ms, the delay is 3,500 ms, and the function returns 3.5 if the other
    // change was quicker.
    const [sentAt, seenAt] = await Promise.all(videos.map((video) => untilFilmed(video, isOn)));
    longest = Math.max(longest, seenAt! - sentAt!);
  }
  return longest / 1000;
}

/**
 * Measures the processor time of a broadcast with camera and screen, its delay, and whether its picture and sound are
 * complete while its window is hidden.
 */
export const measureBroadcast = (browser: Browser): Promise<Measurement[]> =>
  withService((service) =>
    withPage('bench/broadcast', async (barePage) => {
      const sink = await openSink();
      const [application, reference] = await Promise.all([launchAlone(), launchAlone()]);
      try {
        await reference.drive(async (context) => {
          const page = await context.newPage();
          await page.goto(`${barePage}#${sink.address}`);
          await page.waitForFunction(() => document.title === 'Broadcasting');
        });
        await application.drive(async (context) => {
          const page = await openPage({ newContext: async () => context }, service);
          await broadcast(
            page,
            await service.addressOfSession('harbour-day', 'Build a tide gauge in an hour'),
          );
        });
        await wait(settledMs);
        const share = await processorShare(application.browser, reference.browser);
        let program = { pictures: 0, soundSeconds: 0 };
        await reference.drive(async (context) => {
          await hide(context);
          // Takes the last page of the context, which must be the one that offers `countProgram`.
          program = await context
            .pages()
            .at(-1)!
            .evaluate((seconds) => {
              const { countProgram } = globalThis as unknown as {
                countProgram: (seconds: number) => Promise<typeof program>;
              };
              // The function runs inside the page and can't reach variables of this module, so the
              // duration arrives as an argument. The counts are already divided by it: 9.8 seconds
              // of sound in 10 seconds give 0.98.
              return countProgram(seconds);
            }, countedSeconds);
        });
        let delay = 0;
        await application.drive(async (context) => {
          // The steps find buttons by their English names, so the guest needs an English locale.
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
            what: 'Pictures per second that the mixer delivers in a hidden window',
            value: program.pictures.toFixed(1),
            goal: 'at least 23.5',
          },
          {
            what: 'Share of the sound that the mixer delivers in a hidden window',
            value: percent(program.soundSeconds),
            goal: '100%',
          },
          {
            what: 'Delay of the video between the organizer and a guest',
            value: `${delay.toFixed(1)} s`,
            goal: 'at most 4 s',
          },
        ];
      } finally {
        await Promise.all([application.browser.close(), reference.browser.close()]);
        sink.close();
      }
    }),
  );
