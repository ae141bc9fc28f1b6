import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, CDPSession, Page } from '@playwright/test';
import { startService } from '../service/service.ts';
import type { Measurement } from './measure.ts';
import { openRecordingPage, startRecording, stopRecording } from './recordingPage.ts';

const measuredMs = 20_000;
/** A page that has just opened is still busy with that. */
const settledMs = 20_000;

/** How much a recording asks of the battery, against a recorder that does nothing else. */
export async function measureBattery(browser: Browser, minutes: number): Promise<Measurement[]> {
  const data = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const service = await startService({ data, port: 0 });
  const tools = await browser.newBrowserCDPSession();
  try {
    const page = await openRecordingPage(browser, service.port);
    const bare = await measureBareRecorder(page, tools);
    await startRecording(page);
    await page.waitForTimeout(settledMs);
    const first = await processorShare(page, tools);
    await page.waitForTimeout(minutes * 60_000);
    const last = await processorShare(page, tools);
    await hide(page, tools);
    const unseen = await processorShare(page, tools);
    await stopRecording(page);
    await page.context().close();
    const row = (what: string, share: number, goal: string) => ({
      what: `Processor time of a recording ${what}, against a bare recorder`,
      value: (share / bare).toFixed(1),
      goal,
    });
    return [
      row('that is seen', first, 'at most 2'),
      row(`${minutes} minutes later`, last, 'at most 2'),
      row('that nobody sees', unseen, 'at most 1.3'),
    ];
  } finally {
    await service.close();
    await rm(data, { recursive: true });
  }
}

async function measureBareRecorder(page: Page, tools: CDPSession): Promise<number> {
  const context = page.context();
  const other = await context.newPage();
  await other.goto(new URL('/api/v1/auth/config', page.url()).href);
  await other.evaluate(async () => {
    const recorder = new MediaRecorder(await navigator.mediaDevices.getUserMedia({ audio: true }));
    recorder.start(1000);
  });
  // The page of the client, which lies beneath, asks for nothing.
  await page.goto('about:blank');
  const share = await processorShare(other, tools);
  await page.goBack();
  await other.close();
  return share;
}

/** Of one processor, by all processes of the browser together. */
async function processorShare(page: Page, tools: CDPSession): Promise<number> {
  const seconds = async () => {
    const { processInfo } = await tools.send('SystemInfo.getProcessInfo');
    return new Map(processInfo.map(({ id, cpuTime }) => [id, cpuTime]));
  };
  const [before, since] = [await seconds(), performance.now()];
  await page.waitForTimeout(measuredMs);
  const [after, passed] = [await seconds(), performance.now() - since];
  let used = 0;
  for (const [id, time] of after) used += time - (before.get(id) ?? 0);
  return (used * 1000) / passed;
}

/** A browser without a window draws no more, but does not tell its pages. */
async function hide(page: Page, tools: CDPSession): Promise<void> {
  await page.evaluate(() => {
    Object.defineProperties(document, {
      hidden: { value: true },
      visibilityState: { value: 'hidden' },
    });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  const { targetInfos } = await tools.send('Target.getTargets');
  const { targetId } = targetInfos.find(({ type }) => type === 'page')!;
  const { windowId } = await tools.send('Browser.getWindowForTarget', { targetId });
  await tools.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } });
}
