import { createHash, randomBytes } from 'node:crypto';
import { SignInResponseSchema } from '#schema/vorlane/identity/v1/tokens_pb.ts';
import { accessTokenSeconds, issueAccessToken } from '../ground/accessToken.ts';
import type { Reply } from '../ground/asked.ts';
import { reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import type { State } from '../ground/state.ts';

interface Session {
  uid: number;
  /** Digest of the newest refresh token. */
  token: string;
  /** The digest of the token that was exchanged for it. */
  exchanged?: { token: string; at: number };
}

const digest = (text: string) => createHash('sha256').update(text).digest('hex');

/** Who is signed in where. Each session is answered with its tokens. */
export class Sessions {
  /** An answer can get lost, when the page reloads for instance: for this long its token may be exchanged once more. */
  graceMs = 10_000;
  readonly #sessions;

  constructor(private readonly state: State) {
    this.#sessions = state.table<Session>('sessions');
  }

  start(uid: number) {
    return this.#issueTokens(uid, randomBytes(12).toString('hex'));
  }

  /** Gives new tokens for a refresh token. Any but the last one was stolen, and ends the session for everybody. */
  renew(refreshToken: string) {
    const [id = '', secret = ''] = refreshToken.split('.');
    const session = this.#sessions.get(id);
    if (!session) throw new Refusal(401, 'AUTH_TOKEN_INVALID', 'The session has ended');
    const { uid, exchanged } = session;
    const token = digest(secret);
    if (token === session.token) return this.#issueTokens(uid, id, { token, at: Date.now() });
    if (token === exchanged?.token && exchanged.at + this.graceMs > Date.now())
      return this.#issueTokens(uid, id, exchanged);
    this.#sessions.delete(id);
    throw new Refusal(401, 'AUTH_TOKEN_REUSE_DETECTED', 'The token was used before');
  }

  end(refreshToken: string) {
    this.#sessions.delete(refreshToken.split('.')[0]!);
  }

  endAll(uid: number) {
    this.#sessions.erase((session) => session.uid === uid);
  }

  #issueTokens(uid: number, id: string, exchanged?: Session['exchanged']): Reply {
    const secret = randomBytes(32).toString('base64url');
    this.#sessions.put(id, { uid, token: digest(secret), exchanged });
    const tokens = {
      accessToken: issueAccessToken(this.state, uid),
      refreshToken: `${id}.${secret}`,
      expiresIn: accessTokenSeconds,
    };
    return { ...reply(SignInResponseSchema, { tokens }), isSecret: true };
  }
}
