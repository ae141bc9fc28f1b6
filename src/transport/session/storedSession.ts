import type { StoredText } from '#base/stored.ts';
import type { KeptSession } from './keptSession.ts';

export const sessionKey = 'vorlane.refresh_token';

export function storedToken(token: StoredText) {
  return {
    read: token.read,
    write({ token: next }: KeptSession): void {
      token.write(next);
      // If the storage is full, the old token is still there. Sending it again would end the session, so remove it.
      if (token.read() !== next) token.remove();
    },
    remove: token.remove,
  };
}

export function storedSession(textAt: (key: string) => StoredText) {
  const token = storedToken(textAt(sessionKey));
  const owner = textAt(`${sessionKey}.user`);
  const belongTo = (userId?: number): void =>
    userId === undefined ? owner.remove() : owner.write(String(userId));
  return {
    read: token.read,
    /** Returns the user of the session, or undefined if an earlier version of the client has stored it. */
    owner: (): number | undefined => Number(owner.read()) || undefined,
    belongTo,
    /** Stores the owner before the token, so that other windows never read the new token with the old owner. */
    write(session: KeptSession): void {
      belongTo(session.userId);
      token.write(session);
    },
    removeToken: token.remove,
    remove(): void {
      token.remove();
      owner.remove();
    },
  };
}
