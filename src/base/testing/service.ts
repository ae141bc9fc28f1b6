import { ServiceControls } from '../../../service/testControls.ts';

/** Nothing else may load before the address is known, so this one request holds up the page. */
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

  /** The tokens of a new session of a sample account, as the client keeps them. */
  async signIn(email?: string) {
    const { accessToken, refreshToken, expiresIn } = await this.newSession(email);
    return { access_token: accessToken, refresh_token: refreshToken, expires_in: expiresIn };
  }
}

/** The local service of this browser test, with fresh sample accounts. Import it before anything else. */
export const service = new TestService();
