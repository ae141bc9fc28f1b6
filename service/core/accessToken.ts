import { timingSafeEqual } from 'node:crypto';
import type { State } from './state.ts';

export const accessTokenSeconds = 15 * 60;

/** The user who is authenticated by a token. */
interface Bearer {
  uid: number;
  /** Set when an administrator acts as the user. Holds the administrator's id. */
  actor?: number;
}

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

const header = encode({ alg: 'HS256', typ: 'JWT' });

/** Returns a signed access token for a user. */
export function issueAccessToken(state: State, bearer: Bearer) {
  const exp = Math.floor(Date.now() / 1000) + accessTokenSeconds;
  const content = `${header}.${encode({ ...bearer, exp })}`;
  return `${content}.${state.sign('access token', content)}`;
}

/**
 * Returns the user who is authenticated by a token, or undefined if the signature is wrong or the token has expired.
 */
export function readAccessToken(state: State, token: string): Bearer | undefined {
  const [kind, payload, signature, more] = token.split('.');
  if (kind !== header || !payload || !signature || more !== undefined) return undefined;
  const expected = Buffer.from(state.sign('access token', `${header}.${payload}`));
  const givenSignature = Buffer.from(signature);
  if (givenSignature.length !== expected.length || !timingSafeEqual(givenSignature, expected))
    return undefined;
  const { exp, ...bearer } = JSON.parse(Buffer.from(payload, 'base64url').toString()) as Bearer & {
    exp: number;
  };
  return exp * 1000 > Date.now() ? bearer : undefined;
}
