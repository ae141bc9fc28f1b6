import type { Browser, Page } from '@playwright/test';

const slowDown = 4;
/** Without a way to go, what a page needs later would arrive before anybody can see what it shows first. */
const network = { offline: false, latency: 150, downloadThroughput: -1, uploadThroughput: -1 };

/** Ready is a form that takes typing, also on the empty page that others are compared with. */
export const takesTyping = (page: Page) => page.locator('input').first().pressSequentially('a');

/** Waits without looking again and again, which would count as work of the page. */
export const shows = (selector: string) => (page: Page) =>
  page.evaluate(
    (wanted) =>
      new Promise<void>((resolve) => {
        new MutationObserver((_changes, watch) => {
          if (!document.querySelector(wanted)) return;
          watch.disconnect();
          // Once it is drawn.
          requestAnimationFrame(() => setTimeout(resolve));
        }).observe(document, { childList: true, subtree: true });
      }),
    selector,
  );

/** A page on a slowed machine, with empty caches. With a refresh token, its user is signed in. */
export async function openSlowly(browser: Browser, refreshToken = '') {
  const context = await browser.newContext({ locale: 'en-US' });
  if (refreshToken)
    await context.addInitScript(
      (token) => localStorage.setItem('vorlane.refresh_token', token),
      refreshToken,
    );
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  await tools.send('Performance.enable');
  await tools.send('Network.enable');
  await tools.send('Emulation.setCPUThrottlingRate', { rate: slowDown });
  await tools.send('Network.emulateNetworkConditions', network);
  return { context, page, tools };
}

/** Opens an address, and tells what it took until the page was ready. */
export async function visit(
  browser: Browser,
  address: string,
  ready: (page: Page) => Promise<void>,
  refreshToken = '',
  prepare?: (page: Page) => Promise<unknown>,
) {
  const { context, page, tools } = await openSlowly(browser, refreshToken);
  await prepare?.(page);

  const scripts = new Map<string, string>();
  let scriptBytes = 0;
  tools.on('Network.responseReceived', ({ requestId, type, response }) => {
    if (type === 'Script') scripts.set(requestId, response.url);
  });
  tools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (scripts.has(requestId)) scriptBytes += encodedDataLength;
  });

  await page.goto(address, { waitUntil: 'commit' });
  await ready(page);
  const scriptBytesBefore = scriptBytes;
  const { metrics } = await tools.send('Performance.getMetrics');
  await page.waitForLoadState('networkidle');
  await context.close();
  return {
    busySeconds: metrics.find(({ name }) => name === 'TaskDuration')!.value,
    /** Until it was ready. */
    scriptBytesBefore,
    /** Until nothing more came. */
    scriptBytes,
    scripts: [...scripts.values()],
  };
}
