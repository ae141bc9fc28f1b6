import type { Browser, CDPSession, Page } from '@playwright/test';
import { fromBinary } from '#schema/runtime.ts';
import { RealtimeTranscribeClientMessageSchema } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { Measurement } from './measure.ts';
import { openRecordingPage, startRecording, stopRecording } from './recordingPage.ts';
import { tasksIn } from './tasks.ts';
import { withService } from './withService.ts';

const slowDown = 4;
const minute = 60_000;
/**
 * The time until the browser has freed memory after opening the page. It does so in one long task, which isn't part of
 * the recording.
 */
const clearedAfter = 45_000;
/**
 * The minute whose memory use is compared with that at the end. The page has loaded everything for a recording before.
 */
const settledAfter = 2;

/** Measures whether a slow device can record for a long time without lost frames, long tasks or growing memory. */
export const measureLongRecording = (browser: Browser, minutes: number): Promise<Measurement[]> =>
  withService(async (service) => {
    const page = await openRecordingPage(browser, service, countCapturedFrames);
    await page.waitForTimeout(clearedAfter);
    const tools = await page.context().newCDPSession(page);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: slowDown });
    const sent = collectSentFrames(page);
    const capturedBefore = await page.evaluate(() => (window as unknown as Counting).captured);
    await startRecording(page);

    const longestTasks: number[] = [];
    const megabytes: number[] = [];
    for (let passed = 0; passed < minutes; passed += 1) {
      await browser.startTracing(page, { categories: ['toplevel'] });
      megabytes.push(await leastMegabytes(page, tools));
      longestTasks.push(Math.max(...tasksIn(await browser.stopTracing())));
    }
    await stopRecording(page);
    const captured = await page.evaluate(() => (window as unknown as Counting).captured);
    await page.context().close();

    const during = `while ${minutes} minutes are recorded`;
    return [
      {
        what: `Audio frames lost ${during}`,
        value: String(captured - capturedBefore - sent.size),
        goal: '0',
      },
      {
        what: `Longest task ${during}, in processor time`,
        value: `${Math.max(...longestTasks).toFixed(0)} ms`,
        goal: 'under 50 ms',
      },
      {
        what: `Memory at the end, against minute ${settledAfter}`,
        value: `${(megabytes.at(-1)! - megabytes[settledAfter - 1]!).toFixed(1)} MB`,
        goal: 'at most 20 MB',
      },
    ];
  });

type Counting = { captured: number };

/** Runs in the page before all other scripts. Counts the frames that the audio thread reports as captured. */
function countCapturedFrames(): void {
  const counting: Counting = Object.assign(window, { captured: 0 });
  window.AudioWorkletNode = class extends AudioWorkletNode {
    constructor(...about: ConstructorParameters<typeof AudioWorkletNode>) {
      super(...about);
      this.port.addEventListener('message', ({ data }) => {
        if ('pcm' in data) counting.captured += 1;
      });
    }
  };
}

/** Returns a set that collects the numbers of all audio frames that the page sends from now on. */
function collectSentFrames(page: Page): Set<bigint> {
  const sent = new Set<bigint>();
  page.on('websocket', (socket) =>
    socket.on('framesent', ({ payload }) => {
      if (typeof payload === 'string') return;
      const message = fromBinary(RealtimeTranscribeClientMessageSchema, payload);
      if (message.audio.length > 0) sent.add(message.sequence);
    }),
  );
  return sent;
}

const looksPerMinute = 30;

/**
 * Waits for a minute, and returns the lowest memory use in that time. Forcing a garbage collection instead would make
 * the page pause again and again during the next minute.
 */
async function leastMegabytes(page: Page, tools: CDPSession): Promise<number> {
  let least = Infinity;
  for (let look = 0; look < looksPerMinute; look += 1) {
    await page.waitForTimeout(minute / looksPerMinute);
    const held = await tools.send('Runtime.getHeapUsage');
    const bytes = held.usedSize + held.embedderHeapUsedSize + held.backingStorageSize;
    least = Math.min(least, bytes / 1e6);
  }
  return least;
}
