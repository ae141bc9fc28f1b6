import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from '@playwright/test';
import { startService } from '../service/service.ts';
import { launchBrowser } from './launchBrowser.ts';
import type { Measurement } from './measure.ts';
import { openRecordingPage, startRecording, stopRecording } from './recordingPage.ts';

const measuredMs = 20_000;
/** A page that has just opened is still busy with that. */
const settledMs = 20_000;

/** How much a recording asks of the battery, against a recorder that does nothing else. */
export async function measureBattery(browser: Browser, minutes: number): Promise<Measurement[]> {
  const data = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const service = await startService({ data, port: 0 });
  const reference = await launchBrowser();
  try {
    const page = await openRecordingPage(browser, service.port);
    await recordBarely(reference, page.url());
    const share = () => processorShare(browser, reference);
    await startRecording(page);
    await page.waitForTimeout(settledMs);
    const first = await share();
    await page.waitForTimeout(minutes * 60_000);
    const last = await share();
    await hide(page);
    const unseen = await share();
    await stopRecording(page);
    await page.context().close();
    const row = (what: string, value: number, goal: string) => ({
      what: `Processor time of a recording ${what}, against a bare recorder`,
      value: value.toFixed(1),
      goal,
    });
    return [
      row('that is seen', first, 'at most 2'),
      row(`${minutes} minutes later`, last, 'at most 2'),
      row('that nobody sees', unseen, 'at most 1.3'),
    ];
  } finally {
    await reference.close();
    await service.close();
    await rm(data, { recursive: true });
  }
}

async function recordBarely(browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage();
  await page.goto(new URL('/api/v1/auth/config', address).href);
  await page.evaluate(async () => {
    const recorder = new MediaRecorder(await navigator.mediaDevices.getUserMedia({ audio: true }));
    recorder.start(1000);
  });
}

/**
 * What all processes of a browser use, against those of another. Both are measured at once: the same work takes a busy
 * machine longer.
 */
async function processorShare(browser: Browser, reference: Browser): Promise<number> {
  const used = await Promise.all([browser, reference].map(processorSeconds));
  return used[0]! / used[1]!;
}

async function processorSeconds(browser: Browser): Promise<number> {
  const tools = await browser.newBrowserCDPSession();
  const seconds = async () => {
    const { processInfo } = await tools.send('SystemInfo.getProcessInfo');
    return new Map(processInfo.map(({ id, cpuTime }) => [id, cpuTime]));
  };
  const before = await seconds();
  await new Promise((resolve) => setTimeout(resolve, measuredMs));
  const after = await seconds();
  await tools.detach();
  let used = 0;
  for (const [id, time] of after) used += time - (before.get(id) ?? 0);
  return used;
}

/** A browser without a window draws no more, but does not tell its pages. */
async function hide(page: Page): Promise<void> {
  const tools = await page.context().browser()!.newBrowserCDPSession();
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
