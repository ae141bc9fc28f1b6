import { openChannel } from '#base/openChannel.ts';
import { storedText } from '#base/stored.ts';
import type { KeptSession } from './keptSession.ts';
import { sessionKey, storedSession } from './storedSession.ts';

const own = storedSession((key) => storedText(key, () => window.sessionStorage));
const duplicates = openChannel(sessionKey);

duplicates?.addEventListener('message', ({ data: { spent, next } }) => {
  if (own.read() === spent) own.write({ token: next, userId: own.owner() });
});

/**
 * The refresh token of a session that ends with its window. A duplicated window has the same token, which works only
 * once, so both windows exchange their new tokens.
 */
export const windowToken = {
  read: own.read,
  write(session: KeptSession): void {
    const spent = own.read();
    if (spent && spent !== session.token) duplicates?.postMessage({ spent, next: session.token });
    own.write(session);
  },
  remove: own.removeToken,
  /** Returns the user of the window, even if the token is stored elsewhere. */
  owner: own.owner,
  belongTo: own.belongTo,
};
