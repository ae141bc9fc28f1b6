/*
 * Issues and checks tokens in JWT form that carry a user's id and an expiry in seconds. Both
 * functions pass the same `header.payload` text to `state.sign`, so a token holds only while that
 * gives the same signature.
 */
import { timingSafeEqual } from 'node:crypto';
import type { State } from './state.ts';

export const accessTokenSeconds = 15 * 60;

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

/** A signed token that says who calls. */
export function issueAccessToken(state: State, uid: number) {
  const expiry = Math.floor(Date.now() / 1000) + accessTokenSeconds;
  const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode({ uid, exp: expiry })}`;
  return `${content}.${state.sign(content)}`;
}

/** The user whom the token names, unless it is not ours or has expired. */
export function readAccessToken(state: State, token: string) {
  const [header, payload, signature] = token.split('.');
  if (!payload || !signature) return undefined;
  const expected = Buffer.from(state.sign(`${header}.${payload}`));
  const given = Buffer.from(signature);
  // `timingSafeEqual` throws on buffers of different lengths, so the lengths have to be compared
  // first.
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return undefined;
  const { uid, exp } = JSON.parse(Buffer.from(payload, 'base64url').toString()) as {
    uid: number;
    exp: number;
  };
  return exp * 1000 > Date.now() ? uid : undefined;
}
