import { createHash, createHmac, randomBytes } from 'node:crypto';
import { SignInResponseSchema } from '#schema/vorlane/identity/v1/tokens_pb.ts';
import { accessTokenSeconds, issueAccessToken } from '../core/accessToken.ts';
import type { Reply } from '../core/routeTypes.ts';
import { reply } from '../core/messages.ts';
import { HttpError } from '../core/httpError.ts';
import type { State } from '../core/state.ts';

interface Session {
  uid: number;
  /** Digest of the newest refresh token. */
  token: string;
  /** Makes each refresh token from the one before it. */
  key: string;
  /** The digests of those that were exchanged, oldest first, and when that was. */
  spent?: { token: string; at: number }[];
}

const digest = (text: string) => createHash('sha256').update(text).digest('hex');
const newSecret = () => randomBytes(32).toString('base64url');
const secretAfter = (secret: string, key: string) =>
  createHmac('sha256', key).update(secret).digest('base64url');

/** Who is signed in where. Each session is answered with its tokens. */
export class Sessions {
  /**
   * An answer can get lost, so a token may be exchanged again until the one that followed it was, and for this long after
   * that: another window may have the old one for as long as its access token lives.
   */
  graceMs = (accessTokenSeconds + 60) * 1000;
  readonly #sessions;
  /** Those whose accounts are gone. */
  readonly #orphans;

  constructor(private readonly state: State) {
    this.#sessions = state.table<Session>('sessions');
    this.#orphans = state.table<object>('orphanedSessions');
  }

  start(uid: number) {
    const id = randomBytes(12).toString('hex');
    const secret = newSecret();
    this.#sessions.put(id, { uid, token: digest(secret), key: newSecret() });
    return this.#answer(uid, id, secret);
  }

  /**
   * Gives new tokens for a refresh token. Whoever repeats an exchange gets the newest one, so that no answer undoes
   * another. Any other token was stolen, and ends the session for everybody.
   */
  renew(refreshToken: string) {
    const [id = '', secret = ''] = refreshToken.split('.');
    if (this.#orphans.get(id))
      throw new HttpError(401, 'AUTH_ACCOUNT_NOT_FOUND', 'The account was deleted');
    const session = this.#sessions.get(id);
    if (!session) throw new HttpError(401, 'AUTH_TOKEN_INVALID', 'The session has ended');
    const { uid, key } = session;
    const now = Date.now();
    const spent = (session.spent ?? []).filter(
      (_, index, all) => (all[index + 1]?.at ?? now) + this.graceMs > now,
    );
    const token = digest(secret);
    if (token === session.token) {
      const next = secretAfter(secret, key);
      spent.push({ token, at: now });
      this.#sessions.put(id, { uid, token: digest(next), key, spent });
      return this.#answer(uid, id, next);
    }
    if (spent.some((each) => each.token === token)) {
      let newest = secret;
      while (digest(newest) !== session.token) newest = secretAfter(newest, key);
      return this.#answer(uid, id, newest);
    }
    this.#sessions.delete(id);
    throw new HttpError(401, 'AUTH_TOKEN_REUSE_DETECTED', 'The token was used before');
  }

  /** Whose it was, if it had not ended before. */
  end(refreshToken: string) {
    const id = refreshToken.split('.')[0]!;
    const session = this.#sessions.get(id);
    this.#sessions.delete(id);
    return session?.uid;
  }

  endAll(uid: number) {
    this.#sessions.erase((session) => session.uid === uid);
  }

  /** The account is gone, which its devices learn when they ask. */
  orphanAll(uid: number) {
    for (const id of this.#sessions.ids(uid)) this.#orphans.put(id, {});
  }

  #answer(uid: number, id: string, secret: string): Reply {
    const tokens = {
      accessToken: issueAccessToken(this.state, { uid }),
      refreshToken: `${id}.${secret}`,
      expiresIn: accessTokenSeconds,
    };
    return { ...reply(SignInResponseSchema, { tokens }), isSecret: true };
  }
}
