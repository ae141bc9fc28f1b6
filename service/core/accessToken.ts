import { timingSafeEqual } from 'node:crypto';
import type { State } from './state.ts';

export const accessTokenSeconds = 15 * 60;

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

const header = encode({ alg: 'HS256', typ: 'JWT' });

export function issueAccessToken(state: State, uid: number) {
  const exp = Math.floor(Date.now() / 1000) + accessTokenSeconds;
  const content = `${header}.${encode({ uid, exp })}`;
  return `${content}.${state.sign('access token', content)}`;
}

/**
 * Returns the id of the user who is authenticated by a token, or undefined if the signature is wrong or the token has
 * expired.
 */
export function readAccessToken(state: State, token: string): number | undefined {
  const [kind, payload, signature, more] = token.split('.');
  if (kind !== header || !payload || !signature || more !== undefined) return undefined;
  const expected = Buffer.from(state.sign('access token', `${header}.${payload}`));
  const givenSignature = Buffer.from(signature);
  if (givenSignature.length !== expected.length || !timingSafeEqual(givenSignature, expected))
    return undefined;
  const { exp, uid } = JSON.parse(Buffer.from(payload, 'base64url').toString()) as {
    exp: number;
    uid: number;
  };
  return exp * 1000 > Date.now() ? uid : undefined;
}
