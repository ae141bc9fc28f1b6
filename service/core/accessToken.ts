import { timingSafeEqual } from 'node:crypto';
import type { State } from './state.ts';

export const accessTokenSeconds = 15 * 60;

/** Whom a token lets in. */
interface Bearer {
  uid: number;
  /** The administrator who acts as the user. */
  actor?: number;
}

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

const header = encode({ alg: 'HS256', typ: 'JWT' });

/** A signed token that says who calls. */
export function issueAccessToken(state: State, bearer: Bearer) {
  const exp = Math.floor(Date.now() / 1000) + accessTokenSeconds;
  const content = `${header}.${encode({ ...bearer, exp })}`;
  return `${content}.${state.sign('access token', content)}`;
}

/** Whom the token lets in: nobody if it is not ours or has expired. */
export function readAccessToken(state: State, token: string): Bearer | undefined {
  const [kind, payload, signature, more] = token.split('.');
  if (kind !== header || !payload || !signature || more !== undefined) return undefined;
  const expected = Buffer.from(state.sign('access token', `${header}.${payload}`));
  const given = Buffer.from(signature);
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return undefined;
  const { exp, ...bearer } = JSON.parse(Buffer.from(payload, 'base64url').toString()) as Bearer & {
    exp: number;
  };
  return exp * 1000 > Date.now() ? bearer : undefined;
}
