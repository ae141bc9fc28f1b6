import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { type Browser, type BrowserContext, chromium } from '@playwright/test';
import { launchBrowser } from './launchBrowser.ts';
import { median } from './measure.ts';

const measuredMs = 10_000;
/** The number of measurements. A single measurement can be a fifth too high or too low. */
const stretches = 5;

/**
 * Launches a browser to which Playwright connects only while `drive` runs. A permanent connection would report all
 * events of the pages, and so take processor time that no user's browser needs.
 */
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
 * Returns the processor time of all processes of a browser, divided by that of the reference browser. Measures both at
 * the same time, because the same work takes longer on a busy machine. The result is the median of several
 * measurements.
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

/**
 * Minimizes the window, and marks its page as hidden. A headless browser stops drawing a minimized page, but doesn't
 * fire `visibilitychange`.
 */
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
