import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { type Browser, type BrowserContext, chromium } from '@playwright/test';
import { WebSocketServer } from 'ws';
import { startService } from '../service/service.ts';
import { launchBrowser } from './launchBrowser.ts';
import { median, type Measurement } from './measure.ts';
import { openRecordingPage, startRecording } from './recordingPage.ts';
import { servePage } from './servePage.ts';

const measuredMs = 10_000;
/** A single stretch tells by chance a fifth too much or too little. */
const stretches = 5;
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

/** A browser that is only driven now and then: to tell somebody all that its pages do is work that no user has. */
async function launchAlone() {
  const port = await freePort();
  const browser = await launchBrowser(`--remote-debugging-port=${port}`);
  async function drive(act: (context: BrowserContext) => Promise<void>): Promise<void> {
    const driver = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
    await act(driver.contexts()[0]!);
    await driver.close();
  }
  return { browser, drive };
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  server.close();
  return port;
}

async function recordBarely(context: BrowserContext, address: string): Promise<void> {
  const page = await context.newPage();
  await page.goto(address);
  await page.waitForFunction(() => document.title === 'Recording');
}

/**
 * What all processes of a browser use, against those of another: the median of several stretches. Both are measured
 * at once: the same work takes a busy machine longer.
 */
async function processorShare(browser: Browser, reference: Browser): Promise<number> {
  const shares: number[] = [];
  while (shares.length < stretches) {
    const used = await Promise.all([browser, reference].map(processorSeconds));
    shares.push(used[0]! / used[1]!);
  }
  return median(shares);
}

async function processorSeconds(browser: Browser): Promise<number> {
  const tools = await browser.newBrowserCDPSession();
  const seconds = async () => {
    const { processInfo } = await tools.send('SystemInfo.getProcessInfo');
    return new Map(processInfo.map(({ id, cpuTime }) => [id, cpuTime]));
  };
  const before = await seconds();
  await wait(measuredMs);
  const after = await seconds();
  await tools.detach();
  let used = 0;
  for (const [id, time] of after) used += time - (before.get(id) ?? 0);
  return used;
}

/** A browser without a window draws no more, but does not tell its pages. */
async function hide(context: BrowserContext): Promise<void> {
  const page = context.pages().at(-1)!;
  await page.evaluate(() => {
    Object.defineProperties(document, {
      hidden: { value: true },
      visibilityState: { value: 'hidden' },
    });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  const tools = await context.newCDPSession(page);
  const { windowId } = await tools.send('Browser.getWindowForTarget');
  await tools.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } });
}
