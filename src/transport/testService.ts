import type { Fault, NotedRequest } from '../../service/ground/script.ts';

/** Nothing else may load before the address is known, so this one request holds up the page. */
function startService(): string {
  const request = new XMLHttpRequest();
  request.open('POST', '/__services/', false);
  request.send();
  return `/__services/${request.responseText}`;
}

const address = startService();
Object.assign(globalThis, { vorlaneBuild: { apiBasePath: `${address}/api/v1` } });

async function ask(path: string, body?: object): Promise<unknown> {
  const answer = await fetch(`${address}${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  });
  return answer.json();
}

/** The local service of this browser test, with fresh sample accounts. Import it before anything else. */
export const service = {
  /** Lets the next requests to an address fail: `script('GET /users/me', { status: 503 })`. */
  async script(call: string, fault: Fault, times = 1): Promise<void> {
    const [method, path] = call.split(' ');
    // oxlint-disable-next-line unicorn/no-thenable -- the service's word for what happens
    await ask('/__local/script', { match: { method, path }, times, then: fault });
  },

  /** Ends all scripted faults and forgets what was asked. */
  reset: () => ask('/__local/reset', {}),

  /** What was asked since, as "POST /auth/refresh". */
  async requests(): Promise<(NotedRequest & { call: string })[]> {
    const requests = (await ask('/__local/requests')) as NotedRequest[];
    return requests.map((request) => ({ ...request, call: `${request.method} ${request.path}` }));
  },

  /** The tokens of a new session of a sample account. */
  async signIn(email = 'sam@example.com') {
    const login = { email, password: 'sample-pass-1' };
    const { tokens } = (await ask('/api/v1/auth/login', login)) as {
      tokens: { accessToken: string; refreshToken: string; expiresIn: number };
    };
    return {
      access_token: tokens.accessToken,
      refresh_token: tokens.refreshToken,
      expires_in: tokens.expiresIn,
    };
  },
};
