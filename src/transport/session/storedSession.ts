import { storedText } from '#base/stored.ts';
import type { KeptSession } from './keptSession.ts';

export const sessionKey = 'vorlane.refresh_token';

export function storedToken(name: string, storage?: () => Storage) {
  const token = storedText(name, storage);
  return {
    read: token.read,
    write({ token: next }: KeptSession): void {
      token.write(next);
      // On a full device the old token stays, and to send that once more would end the session.
      if (token.read() !== next) token.remove();
    },
    remove: token.remove,
  };
}

export function storedSession(storage?: () => Storage) {
  const token = storedToken(sessionKey, storage);
  const owner = storedText(`${sessionKey}.user`, storage);
  const belongTo = (userId?: number): void =>
    userId === undefined ? owner.remove() : owner.write(String(userId));
  return {
    read: token.read,
    /** Whose session it is; nothing where an earlier version has begun it. */
    owner: (): number | undefined => Number(owner.read()) || undefined,
    belongTo,
    /** The owner comes first: other windows may look in between, and must not take the token for that of another user. */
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
