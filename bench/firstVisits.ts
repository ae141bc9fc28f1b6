import { type Bench, compare, type Row, untilShown, workDuring } from './measure.ts';

/** The latency is needed. Without it, files for later would arrive before the first content of the page is visible. */
const network = { offline: false, latency: 150, downloadThroughput: -1, uploadThroughput: -1 };

/** Measures how much the sign-in page and the record page load and compute on a first visit. */
export async function measureFirstVisits({ browser, service, pages }: Bench): Promise<Row[]> {
  /** Opens a page with an empty cache. Returns the work until an element is shown, and the size of all scripts. */
  async function visit(address: string, selector: string, refreshToken?: string) {
    const context = await browser.newContext({ locale: 'en-US' });
    // Don't store an empty token. The client would try to restore a session with it.
    if (refreshToken)
      await context.addInitScript(
        (token) => localStorage.setItem('vorlane.refresh_token', token),
        refreshToken,
      );
    const page = await context.newPage();
    const tools = await context.newCDPSession(page);
    // Without this, the browser ignores the slower network.
    await tools.send('Network.enable');
    await tools.send('Network.emulateNetworkConditions', network);
    const work = await workDuring(page, async () => {
      await page.goto(address, { waitUntil: 'commit' });
      await untilShown(page, selector);
    });
    // Also count the scripts that the page loads ahead.
    await page.waitForLoadState('networkidle');
    const kilobytes = await page.evaluate(() =>
      (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
        .filter(({ name }) => name.endsWith('.js'))
        .reduce((sum, { decodedBodySize }) => sum + decodedBodySize / 1000, 0),
    );
    await context.close();
    return { work, kilobytes };
  }
  const visitEmptyPage = () => visit(`${pages}?empty`, '#root input');

  async function rowsOf(name: string, open: typeof visitEmptyPage): Promise<Row[]> {
    const work = await compare(
      async () => (await open()).work,
      async () => (await visitEmptyPage()).work,
    );
    const size = {
      value: (await open()).kilobytes,
      referenceValue: (await visitEmptyPage()).kilobytes,
    };
    const reference = 'an empty page';
    return [
      { what: `${name}, first visit: work until it can be used`, ...work, reference, unit: 'ms' },
      { what: `${name}, first visit: all script that it loads`, ...size, reference, unit: 'KB' },
    ];
  }

  return [
    ...(await rowsOf('Sign-in page', () => visit(`${service.address}/login`, '#root input'))),
    ...(await rowsOf('Record page', async () => {
      const { refreshToken } = await service.newSession();
      return visit(service.address, 'main [aria-label="Start recording"]', refreshToken);
    })),
  ];
}
