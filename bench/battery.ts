/*
 * Runs the application and a minimal recorder in two browsers at the same time, and compares their
 * processor time at three moments: soon after the start, after the given minutes, and with the
 * application's window hidden. Both recordings continue throughout, so the later figures include
 * whatever has built up since the start. The minimal recorder gets the port of a local WebSocket
 * server in the hash of its address.
 */
import type { AddressInfo } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import type { BrowserContext } from '@playwright/test';
import { WebSocketServer } from 'ws';
import type { Measurement } from './measure.ts';
import { hide, launchAlone, processorShare } from './processorShare.ts';
import { openRecordingPage, startRecording } from './recordingPage.ts';
import { withPage } from './withPage.ts';
import { withService } from './withService.ts';

/**
 * Time before a measurement. A page that was just opened or hidden is still busy, for example with garbage collection.
 */
const settledMs = 40_000;

/**
 * Measures how much battery a recording needs, by its processor time against a page that does only what every recording
 * requires.
 */
export const measureBattery = (minutes: number): Promise<Measurement[]> =>
  withService((service) =>
    withPage('bench/recorder', async (barePage) => {
      // Port 0 lets the system choose a free port, which `address()` then reveals.
      const listener = new WebSocketServer({ host: '127.0.0.1', port: 0 });
      const [application, reference] = await Promise.all([launchAlone(), launchAlone()]);
      try {
        const share = () => processorShare(application.browser, reference.browser);
        const { port } = listener.address() as AddressInfo;
        await reference.drive((context) => openMinimalRecorder(context, `${barePage}#${port}`));
        await application.drive(async (context) => {
          const page = await openRecordingPage({ newContext: async () => context }, service);
          await startRecording(page);
        });
        await wait(settledMs);
        const first = await share();
        await wait(minutes * 60_000);
        const last = await share();
        // Hides only the application. The reference stays visible, so all three rows have the same
        // kind of divisor.
        await application.drive(hide);
        await wait(settledMs);
        const unseen = await share();
        const row = (what: string, value: number, goal: string) => ({
          what: `Processor time of a recording ${what}, against a minimal recorder`,
          value: value.toFixed(2),
          goal,
        });
        return [
          row('in a visible window', first, 'at most 2'),
          row(`${minutes} minutes later`, last, 'at most 2'),
          row('in a hidden window', unseen, 'at most 1.25'),
        ];
      } finally {
        // Runs after a failure too, so that no browser keeps recording once the measurement has
        // ended.
        await Promise.all([application.browser.close(), reference.browser.close()]);
        listener.close();
      }
    }),
  );

async function openMinimalRecorder(context: BrowserContext, address: string): Promise<void> {
  const page = await context.newPage();
  await page.goto(address);
  await page.waitForFunction(() => document.title === 'Recording');
}
