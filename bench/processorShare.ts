import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { type Browser, type BrowserContext, chromium } from '@playwright/test';
import { launchBrowser } from './launchBrowser.ts';
import { median } from './measure.ts';

const measuredMs = 10_000;
/** A single stretch tells by chance a fifth too much or too little. */
const stretches = 5;

/** A browser that is only driven now and then: to tell somebody all that its pages do is work that no user has. */
export async function launchAlone() {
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

/**
 * What all processes of a browser use, against those of another: the median of several stretches. Both are measured
 * at once: the same work takes a busy machine longer.
 */
export async function processorShare(browser: Browser, reference: Browser): Promise<number> {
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
export async function hide(context: BrowserContext): Promise<void> {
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
