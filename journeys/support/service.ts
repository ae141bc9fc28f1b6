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
import { startService } from '../../service/service.ts';
import { ServiceControls, type Tokens } from '../../service/testControls.ts';

export { expect } from '@playwright/test';

/**
 * Waits longer than `expect`. Use it where a device retries half a minute after a failure, or where several browsers
 * process video on a busy machine.
 */
export const patientExpect = expect.configure({ timeout: 90_000 });

/** A local service for one test. It serves the built client, and has new sample accounts. */
export class JourneyService extends ServiceControls {
  #running?: Awaited<ReturnType<typeof startService>>;
  #port = 0;

  constructor(private readonly data: string) {
    super();
  }

  get address() {
    return `http://localhost:${this.#port}`;
  }

  /** Starts the service. After a stop, it has the same address and the same data. */
  async start() {
    const settings = { data: this.data, port: this.#port, scriptable: true };
    this.#running = await startService(settings);
    this.#port = this.#running.port;
  }

  async stop() {
    await this.#running?.close();
    this.#running = undefined;
  }

  /** Opens the client signed in, without using the sign-in page. */
  async signIn(page: Page, email?: string) {
    await this.open(page, await this.newSession(email));
  }

  /** Opens the client with the tokens of an existing session. */
  async open(page: Page, { refreshToken }: Tokens) {
    await page.goto(`${this.address}/api/v1/auth/config`);
    await page.evaluate(
      (token) => localStorage.setItem('vorlane.refresh_token', token),
      refreshToken,
    );
    // Wait for this request. Otherwise, it might get a response that the test has scripted for a later one.
    const renewal = page.waitForResponse(/\/auth\/refresh$/);
    await page.goto(this.address);
    await renewal;
  }
}

/** Deletes the session and all settings, as if no user had ever signed in to this browser. */
export const forgetSession = (page: Page) => page.evaluate(() => localStorage.clear());

/**
 * Returns a list that collects messages about content that the security policy has blocked. Such a message must make a
 * test fail, even if the test doesn't look at the blocked part of the page.
 */
function collectViolations(context: BrowserContext): string[] {
  const violations: string[] = [];
  context.on('console', (message) => {
    if (message.text().includes('Content Security Policy')) violations.push(message.text());
  });
  return violations;
}

interface Fixtures {
  service: JourneyService;
  /** Opens an empty page on another device. The device is closed when the test ends. */
  openDevice: (kind?: BrowserContextOptions) => Promise<Page>;
}

export const test = base.extend<Fixtures>({
  // oxlint-disable-next-line no-empty-pattern -- the test tool reads the parameter's form
  service: async ({}, provide) => {
    const data = await mkdtemp(join(tmpdir(), 'vorlane-journey-'));
    const service = new JourneyService(data);
    await service.start();
    await provide(service);
    await service.stop();
    // The service may still be writing its last file, so deleting the folder may need several attempts.
    await rm(data, { recursive: true, maxRetries: 10 });
  },
  context: async ({ context }, provide) => {
    const violations = collectViolations(context);
    await provide(context);
    expect(violations).toEqual([]);
  },
  openDevice: async ({ browser }, provide) => {
    const devices: BrowserContext[] = [];
    const violations: string[][] = [];
    await provide(async (kind) => {
      const device = await browser.newContext(kind);
      devices.push(device);
      violations.push(collectViolations(device));
      return device.newPage();
    });
    await Promise.all(devices.map((device) => device.close()));
    expect(violations.flat()).toEqual([]);
  },
  baseURL: async ({ service }, provide) => provide(service.address),
});
