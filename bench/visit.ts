import type { Browser, Page } from '@playwright/test';

/** The latency is needed. Without it, files for later would arrive before the first content of the page is visible. */
const network = { offline: false, latency: 150, downloadThroughput: -1, uploadThroughput: -1 };

/** Waits until a form accepts typing. The empty page for comparison has an input, too. */
export const takesTyping = (page: Page) => page.locator('input').first().pressSequentially('a');

/** Waits until an element is visible. Polling would count as work of the page, so this uses a `MutationObserver`. */
export const shows = (selector: string) => (page: Page) =>
  page.evaluate(
    (wanted) =>
      new Promise<void>((resolve) => {
        new MutationObserver((_changes, watch) => {
          if (!document.querySelector(wanted)) return;
          watch.disconnect();
          // Wait until the browser has painted the element.
          requestAnimationFrame(() => setTimeout(resolve));
        }).observe(document, { childList: true, subtree: true });
      }),
    selector,
  );

/** Opens a page with empty caches and a slow network. A refresh token signs the user in. */
export async function openAfresh(browser: Browser, refreshToken = '') {
  const context = await browser.newContext({ locale: 'en-US' });
  if (refreshToken)
    await context.addInitScript(
      (token) => localStorage.setItem('vorlane.refresh_token', token),
      refreshToken,
    );
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  await tools.send('Network.enable');
  await tools.send('Network.emulateNetworkConditions', network);
  return { context, page, tools };
}

/**
 * Opens an address, and measures the scripts and the processor time of the main thread until the page is ready. Unlike
 * the time that passes, processor time hardly depends on the other work of the machine. The goals for this time are 15%
 * above the median of ten runs.
 */
export async function visit(
  browser: Browser,
  address: string,
  ready: (page: Page) => Promise<void>,
  refreshToken = '',
  prepare?: (page: Page) => Promise<unknown>,
) {
  const { context, page, tools } = await openAfresh(browser, refreshToken);
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' });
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
    /** The compressed size of the scripts that had loaded when the page was ready. */
    scriptBytesBefore,
    /** The compressed size of all scripts, including those that load after the page is ready. */
    scriptBytes,
    scripts: [...scripts.values()],
  };
}
