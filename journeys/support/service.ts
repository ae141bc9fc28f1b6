import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import {
  type BrowserContext,
  type BrowserContextOptions,
  expect,
  type Page,
  test as base,
} from '@playwright/test';
import { ServiceControls, type Tokens } from '../../service/testControls.ts';
import { startService } from '../../service/service.ts';

export { expect } from '@playwright/test';

/**
 * For what a device may have to try again, half a minute after a failure; and where several browsers make and show pictures
 * at once, for each of which a busy machine takes its time.
 */
export const patientExpect = expect.configure({ timeout: 90_000 });

/** A local service of the test's own, which serves the built client and fresh sample accounts. */
export class JourneyService extends ServiceControls {
  #running?: Awaited<ReturnType<typeof startService>>;
  #port = 0;

  constructor(private readonly data: string) {
    super();
  }

  get address() {
    return `http://localhost:${this.#port}`;
  }

  /** Starts it, or starts it again where it was, with all that it remembers. */
  async start() {
    const settings = { data: this.data, port: this.#port, scriptable: true };
    this.#running = await startService(settings);
    this.#port = this.#running.port;
  }

  async stop() {
    await this.#running?.close();
    this.#running = undefined;
  }

  /** Opens the client signed in, without a walk through the sign-in page. */
  async signIn(page: Page, email?: string) {
    await this.open(page, await this.newSession(email));
  }

  /** Opens the client in a session that the service has begun. */
  async open(page: Page, { refreshToken }: Tokens) {
    await page.goto(`${this.address}/api/v1/auth/config`);
    await page.evaluate(
      (token) => localStorage.setItem('vorlane.refresh_token', token),
      refreshToken,
    );
    // What a test scripts next is for the pages that it opens itself.
    const renewal = page.waitForResponse(/\/auth\/refresh$/);
    await page.goto(this.address);
    await renewal;
  }
}

/** Leaves a browser in which nobody has ever signed in. */
export const forgetSession = (page: Page) =>
  page.evaluate(() => {
    localStorage.clear();
    const deletion = indexedDB.deleteDatabase('vorlane-session');
    return new Promise<void>((resolve, reject) => {
      deletion.onsuccess = () => resolve();
      deletion.onerror = () => reject(deletion.error);
    });
  });

/** What the page policy keeps from a page is missing there, whether or not the journey looks at it. */
function refusedIn(context: BrowserContext): string[] {
  const refused: string[] = [];
  context.on('console', (message) => {
    if (message.text().includes('Content Security Policy')) refused.push(message.text());
  });
  return refused;
}

interface Surroundings {
  service: JourneyService;
  /** Opens an empty page on another device: of the same user, or of somebody else. The journey's end closes it. */
  openDevice: (kind?: BrowserContextOptions) => Promise<Page>;
}

export const test = base.extend<Surroundings>({
  // oxlint-disable-next-line no-empty-pattern -- the test tool reads the parameter's form
  service: async ({}, provide) => {
    const data = await mkdtemp(join(tmpdir(), 'vorlane-journey-'));
    const service = new JourneyService(data);
    await service.start();
    await provide(service);
    await service.stop();
    // The service may be writing the last file down.
    await rm(data, { recursive: true, maxRetries: 10 });
  },
  context: async ({ context }, provide) => {
    const refused = refusedIn(context);
    await provide(context);
    expect(refused).toEqual([]);
  },
  openDevice: async ({ browser }, provide) => {
    const devices: BrowserContext[] = [];
    const refused: string[][] = [];
    await provide(async (kind) => {
      const device = await browser.newContext(kind);
      devices.push(device);
      refused.push(refusedIn(device));
      return device.newPage();
    });
    await Promise.all(devices.map((device) => device.close()));
    expect(refused.flat()).toEqual([]);
  },
  baseURL: async ({ service }, provide) => provide(service.address),
});
