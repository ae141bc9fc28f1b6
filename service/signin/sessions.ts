import { createHash, createHmac, randomBytes } from 'node:crypto';
import { SignInResponseSchema } from '#schema/vorlane/identity/v1/tokens_pb.ts';
import { accessTokenSeconds, issueAccessToken } from '../core/accessToken.ts';
import { isLackOfRoom } from '../core/database.ts';
import { HttpError } from '../core/httpError.ts';
import { reply } from '../core/messages.ts';
import type { Reply } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';

interface Session {
  uid: number;
  /** Hash of the newest refresh token. */
  token: string;
  /** Secret key with which each refresh token is calculated from the previous one. */
  key: string;
  /** Hashes of refresh tokens that were already exchanged, oldest first, with the time of the exchange. */
  spent?: { token: string; at: number }[];
}

const digest = (text: string) => createHash('sha256').update(text).digest('hex');
const newSecret = () => randomBytes(32).toString('base64url');
const secretAfter = (secret: string, key: string) =>
  createHmac('sha256', key).update(secret).digest('base64url');

/** Stores the sessions of all users, and issues their tokens. */
export class Sessions {
  /**
   * How long an old refresh token still works after its successor was first used. Another window may still have the old
   * token.
   */
  graceMs = (accessTokenSeconds + 60) * 1000;
  readonly #sessions;

  constructor(private readonly state: State) {
    this.#sessions = state.table<Session>('sessions');
  }

  start(uid: number) {
    const id = randomBytes(12).toString('hex');
    const secret = newSecret();
    this.#sessions.put(id, { uid, token: digest(secret), key: newSecret() });
    return this.#answer(uid, id, secret);
  }

  /**
   * Returns new tokens for a refresh token. If the refresh token is too old or unknown, it may be stolen, so the
   * session ends.
   */
  renew(refreshToken: string) {
    const [id = '', secret = ''] = refreshToken.split('.');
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
      try {
        this.#sessions.put(id, { uid, token: digest(next), key, spent });
      } catch (failure) {
        if (!isLackOfRoom(failure)) throw failure;
        // Keep the old refresh token, so that users can still search on a full disk.
        return this.#answer(uid, id, secret);
      }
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

  /** Ends a session. Returns the id of its user, or undefined if the session had already ended. */
  end(refreshToken: string) {
    const id = refreshToken.split('.')[0]!;
    const session = this.#sessions.get(id);
    this.#sessions.delete(id);
    return session?.uid;
  }

  endAll(uid: number) {
    this.#sessions.deleteWhere((session) => session.uid === uid);
  }

  #answer(uid: number, id: string, secret: string): Reply {
    const tokens = {
      accessToken: issueAccessToken(this.state, uid),
      refreshToken: `${id}.${secret}`,
      expiresIn: accessTokenSeconds,
    };
    return reply(SignInResponseSchema, { tokens });
  }
}
