import { ServiceControls } from '../../../service/testControls.ts';

/** Starts the local service with a synchronous request, because other modules read its URL while they load. */
function startService(): string {
  const request = new XMLHttpRequest();
  request.open('POST', '/__services/', false);
  request.send();
  return `/__services/${request.responseText}`;
}

const address = startService();
Object.assign(globalThis, { vorlaneBuild: { apiBasePath: `${address}/api/v1` } });

class TestService extends ServiceControls {
  readonly address = address;

  /** Signs in to a sample account, and returns its tokens in the form that the client stores. */
  async signIn(email?: string) {
    const { accessToken, refreshToken, expiresIn } = await this.newSession(email);
    return { access_token: accessToken, refresh_token: refreshToken, expires_in: expiresIn };
  }
}

/** The local service of this browser test, with fresh sample accounts. Import this file before anything else. */
export const service = new TestService();
