import { createHash, randomBytes } from 'node:crypto';
import { SignInResponseSchema } from '#schema/vorlane/identity/v1/tokens_pb.ts';
import { accessTokenSeconds, issueAccessToken } from '../ground/accessToken.ts';
import { reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import type { State } from '../ground/state.ts';

/** An answer can get lost, when the page reloads for instance: for this long its token may be exchanged once more. */
const graceMs = 10_000;

interface Session {
  uid: number;
  /** Digest of the newest refresh token. */
  token: string;
  /** The digest of the token that was exchanged for it. */
  exchanged?: { token: string; at: number };
}

const sessionsOf = (state: State) => state.table<Session>('sessions');
const digest = (text: string) => createHash('sha256').update(text).digest('hex');

function issueTokens(state: State, uid: number, id: string, exchanged?: Session['exchanged']) {
  const secret = randomBytes(32).toString('base64url');
  sessionsOf(state).put(id, { uid, token: digest(secret), exchanged });
  const tokens = {
    accessToken: issueAccessToken(state, uid),
    refreshToken: `${id}.${secret}`,
    expiresIn: accessTokenSeconds,
  };
  return reply(SignInResponseSchema, { tokens });
}

/** Answers with the tokens of a new session. */
export function startSession(state: State, uid: number) {
  return issueTokens(state, uid, randomBytes(12).toString('hex'));
}

/** Answers with new tokens for a refresh token. Any but the last one was stolen, and ends the session for everybody. */
export function renewSession(state: State, refreshToken: string) {
  const [id = '', secret = ''] = refreshToken.split('.');
  const session = sessionsOf(state).get(id);
  if (!session) throw new Refusal(401, 'AUTH_TOKEN_INVALID', 'The session has ended');
  const { uid, exchanged } = session;
  const token = digest(secret);
  if (token === session.token) return issueTokens(state, uid, id, { token, at: Date.now() });
  if (token === exchanged?.token && exchanged.at + graceMs > Date.now())
    return issueTokens(state, uid, id, exchanged);
  sessionsOf(state).delete(id);
  throw new Refusal(401, 'AUTH_TOKEN_REUSE_DETECTED', 'The token was used before');
}

export function endSession(state: State, refreshToken: string) {
  sessionsOf(state).delete(refreshToken.split('.')[0]!);
}

export function endAllSessions(state: State, uid: number) {
  for (const [id, session] of sessionsOf(state).entries()) {
    if (session.uid === uid) sessionsOf(state).delete(id);
  }
}
