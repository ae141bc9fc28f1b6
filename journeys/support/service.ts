import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test as base, type Page } from '@playwright/test';
import type { SentCode } from '../../service/ground/oneTimeCodes.ts';
import type { Fault, NotedRequest } from '../../service/ground/script.ts';
import { samplePassword } from '../../service/sample/people.ts';
import { startService } from '../../service/service.ts';

export { expect } from '@playwright/test';

interface Tokens {
  accessToken: string;
  refreshToken: string;
}

/** A local service of the test's own, which serves the built client and fresh sample accounts. */
export class JourneyService {
  #running?: Awaited<ReturnType<typeof startService>>;
  #port = 0;

  constructor(private readonly data: string) {}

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

  /** Lets the next requests to an address fail: `script('GET /users/me', { status: 503 })`. */
  async script(address: string, fault: Fault, times = 1) {
    const [method, path] = address.split(' ');
    // oxlint-disable-next-line unicorn/no-thenable -- the service's word for what happens
    await this.#ask('script', { match: { method, path }, times, then: fault });
  }

  /** Ends all scripted faults and forgets what was asked. */
  reset = () => this.#ask('reset', {});

  /** What was asked so far; paths are those below the API's base path. */
  requests = () => this.#ask('requests') as Promise<NotedRequest[]>;

  /** The codes that a real service would have sent by mail or SMS. */
  codes = () => this.#ask('codes') as Promise<SentCode[]>;

  /** Opens the client signed in, without a walk through the sign-in page. */
  async signIn(page: Page, email = 'sam@example.com') {
    const { tokens } = await this.post('/auth/login', { email, password: samplePassword });
    await this.open(page, tokens);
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

  /** Calls the service as another program would. */
  async post(path: string, body: object, accessToken = '') {
    const reply = await fetch(`${this.address}/api/v1${path}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${accessToken}` },
      body: JSON.stringify(body),
    });
    return reply.json() as Promise<{
      tokens: Tokens;
      loginCode: string;
      onboarding: { ticket: string };
    }>;
  }

  async #ask(name: string, body?: object) {
    const reply = await fetch(`${this.address}/__local/${name}`, {
      method: body ? 'POST' : 'GET',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    });
    return reply.json() as Promise<unknown>;
  }
}

export const test = base.extend<{ service: JourneyService }>({
  // oxlint-disable-next-line no-empty-pattern -- the test tool reads the parameter's form
  service: async ({}, provide) => {
    const data = await mkdtemp(join(tmpdir(), 'vorlane-journey-'));
    const service = new JourneyService(data);
    await service.start();
    await provide(service);
    await service.stop();
    await rm(data, { recursive: true });
  },
  baseURL: async ({ service }, provide) => provide(service.address),
});
