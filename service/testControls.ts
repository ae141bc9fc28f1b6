import type { SentCode } from './core/oneTimeCodes.ts';
import type { Fault, NotedRequest } from './faultInjector.ts';
import { samplePassword } from './sample/password.ts';

export interface Tokens {
  accessToken: string;
  refreshToken: string;
  expiresIn: number;
}

/** What a test asks of a local service that was started to be scripted. */
export abstract class ServiceControls {
  abstract readonly address: string;

  /** Lets the next requests to an address fail: `script('GET /users/me', { status: 503 })`. */
  async script(call: string, fault: Fault, times = 1): Promise<void> {
    const [method, path] = call.split(' ');
    // oxlint-disable-next-line unicorn/no-thenable -- the service's word for what happens
    await this.#ask('/__local/script', { match: { method, path }, times, then: fault });
  }

  /** Keeps the next request to an address waiting, until `release`. */
  hold = (call: string): Promise<void> => this.script(call, { held: true });
  /** Keeps moments from being processed and answers from being given to the end, until `release`. */
  holdProcessing = (): Promise<unknown> => this.#ask('/__local/hold-processing', {});
  release = (): Promise<unknown> => this.#ask('/__local/release', {});

  /** Ends all open websockets. */
  cut = (code?: number): Promise<unknown> => this.#ask('/__local/cut', { code });

  /** Ends all scripted faults and forgets what was asked. */
  reset = (): Promise<unknown> => this.#ask('/__local/reset', {});

  /** From now on a refresh token is taken once: whoever sends one again is signed out everywhere. */
  refuseSpentTokens = (): Promise<unknown> => this.#ask('/__local/settings', { refreshGraceMs: 0 });

  /** Lets the growth programme go on at noon, so many days after today; below zero, days ago. */
  setGrowthDay = (days: number): Promise<unknown> => this.#ask('/__local/growth-clock', { days });

  /** What was asked since; `call` reads "POST /auth/refresh". */
  async requests(): Promise<(NotedRequest & { call: string })[]> {
    const requests = (await this.#ask('/__local/requests')) as NotedRequest[];
    return requests.map((request) => ({ ...request, call: `${request.method} ${request.path}` }));
  }

  /** The codes that a real service would have sent by mail or SMS. */
  codes = () => this.#ask('/__local/codes') as Promise<SentCode[]>;

  /** Shares a moment of the sample account. */
  async share(momentId: string, about: object = {}) {
    const { accessToken } = await this.newSession();
    const wanted = { moment_id: momentId, content_mode: 'SHARE_CONTENT_MODE_SNAPSHOT', ...about };
    return this.post('/shares', wanted, accessToken);
  }

  /** Calls the service as another program would. */
  post = (path: string, body: object, accessToken = '') =>
    this.#ask(`/api/v1${path}`, body, { Authorization: `Bearer ${accessToken}` }) as Promise<{
      tokens: Tokens;
      loginCode: string;
      onboarding: { ticket: string };
      /** Of a share. */
      token: string;
      url: string;
      /** Of a session of a conference. */
      sessionId: string;
      etag: string;
    }>;

  /** The tokens of a new session of a sample account. */
  async newSession(email = 'sam@example.com'): Promise<Tokens> {
    return (await this.post('/auth/login', { email, password: samplePassword })).tokens;
  }

  /** Answers the questions that a new user meets first. */
  async completeOnboarding({ accessToken }: Tokens) {
    for (const step of ['BASIC_PROFILE', 'WORK_CONTEXT', 'INTERESTS', 'PERSONAL_CONTEXT']) {
      const answer = { client_step: `USER_ONBOARDING_STEP_${step}`, personal_context: {} };
      await this.post('/users/me/onboarding/answers', answer, accessToken);
    }
  }

  async #ask(path: string, body?: object, headers = {}): Promise<unknown> {
    const answer = await fetch(`${this.address}${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { 'Content-Type': 'application/json', ...headers },
      body: JSON.stringify(body),
    });
    return answer.json();
  }
}
