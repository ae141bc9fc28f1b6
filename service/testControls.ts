import type { SentCode } from './core/oneTimeCodes.ts';
import type { Fault, NotedRequest } from './faultInjector.ts';
import { samplePassword } from './sample/password.ts';

export interface Tokens {
  accessToken: string;
  refreshToken: string;
  expiresIn: number;
}

/** Lets tests control a local service that was started with `scriptable`. */
export abstract class ServiceControls {
  abstract readonly address: string;

  /** Lets the next requests to a path fail: `script('GET /users/me', { status: 503 })`. */
  async script(call: string, fault: Fault, times = 1): Promise<void> {
    const [method, path] = call.split(' ');
    // oxlint-disable-next-line unicorn/no-thenable -- the service's word for what happens
    await this.#ask('/__local/script', { match: { method, path }, times, then: fault });
  }

  /** Lets the next request to a path wait until `release` is called. */
  hold = (call: string): Promise<void> => this.script(call, { held: true });
  /** Keeps moments and answers of the assistant from being completed until `release` is called. */
  holdProcessing = (): Promise<unknown> => this.#ask('/__local/hold-processing', {});
  release = (): Promise<unknown> => this.#ask('/__local/release', {});

  /** Closes all open websockets. */
  cut = (code?: number): Promise<unknown> => this.#ask('/__local/cut', { code });

  /** Removes all faults, and forgets the recorded requests. */
  reset = (): Promise<unknown> => this.#ask('/__local/reset', {});

  /** Lets the service accept each refresh token only once. A client that repeats one loses its session. */
  refuseSpentTokens = (): Promise<unknown> => this.#ask('/__local/settings', { refreshGraceMs: 0 });

  /**
   * Sets the clock of the growth programme to noon, the given number of days after today. A negative number means days
   * in the past.
   */
  setGrowthDay = (days: number): Promise<unknown> => this.#ask('/__local/growth-clock', { days });

  /** Returns the requests since the last `reset`. `call` is the method with the path, such as "POST /auth/refresh". */
  async requests(): Promise<(NotedRequest & { call: string })[]> {
    const requests = (await this.#ask('/__local/requests')) as NotedRequest[];
    return requests.map((request) => ({ ...request, call: `${request.method} ${request.path}` }));
  }

  /** Returns the one-time codes, which are not really sent by mail or SMS. */
  codes = () => this.#ask('/__local/codes') as Promise<SentCode[]>;

  /** Shares a moment of the sample user. */
  async share(momentId: string, about: object = {}) {
    const { accessToken } = await this.newSession();
    const wanted = { moment_id: momentId, content_mode: 'SHARE_CONTENT_MODE_SNAPSHOT', ...about };
    return this.post('/shares', wanted, accessToken);
  }

  /** Sends a request to the API of the service. */
  post = (path: string, body: object, accessToken = '') =>
    this.#ask(`/api/v1${path}`, body, { Authorization: `Bearer ${accessToken}` }) as Promise<{
      tokens: Tokens;
      loginCode: string;
      onboarding: { ticket: string };
      /** Set when a share was created. */
      token: string;
      url: string;
      /** Set when a session of a conference was created. */
      sessionId: string;
      etag: string;
    }>;

  /** Signs in to a sample account, and returns the tokens. */
  async newSession(email = 'sam@example.com'): Promise<Tokens> {
    return (await this.post('/auth/login', { email, password: samplePassword })).tokens;
  }

  /** Answers the questions that new users get first. */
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
