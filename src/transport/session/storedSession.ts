import type { StoredText } from '#base/stored.ts';
import type { KeptSession } from './keptSession.ts';

export const sessionKey = 'vorlane.refresh_token';

export function storedToken(token: StoredText) {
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

export function storedSession(textAt: (key: string) => StoredText) {
  const token = storedToken(textAt(sessionKey));
  const owner = textAt(`${sessionKey}.user`);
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
