/*
 * Checks which token sets are refused, and that both spellings of a reply give the same snake_case
 * result.
 */
import { expect, test } from 'vitest';
import { readTokenReply, requireTokenSet } from './tokenSet.ts';

// No tokens at all, an empty refresh token, and a lifetime of 0, which fails the check for more
// than 0 seconds.
test.each([
  [undefined],
  [{ accessToken: 'a', refreshToken: '', expiresIn: 60 }],
  [{ accessToken: 'a', refreshToken: 'r', expiresIn: 0 }],
])('rejects incomplete tokens (case %#)', (tokens) => {
  expect(() => requireTokenSet(tokens)).toThrow('tokens (access/refresh/expires_in) is required');
});

test('reads the response to a refresh in snake_case and in camelCase', () => {
  const tokens = { access_token: 'a', refresh_token: 'r', expires_in: 60 };
  expect(readTokenReply({ tokens })).toEqual(tokens);
  const camel = { accessToken: 'a', refreshToken: 'r', expiresIn: 60 };
  expect(readTokenReply({ tokens: camel })).toEqual(tokens);
  expect(() => readTokenReply({ tokens: null })).toThrow('Invalid API response: tokens');
  expect(() => readTokenReply(null)).toThrow('empty body');
});
