/*
 * Checks which addresses receive the response of a sign-in for a command-line tool, and that
 * malformed requests get none.
 */
import { expect, test } from 'vitest';
import { buildCliCallbackUrl, buildCliOAuthReturnUrl, parseCliLoginRequest } from './cliSignIn.ts';

/**
 * The parser requires exactly 43 characters.
 */
const codeChallenge = 'c'.repeat(43);

test("sends the ticket of a command-line tool to the tool's port on this device", () => {
  // The & in the state must be encoded as %26, or it would begin another parameter.
  const query = new URLSearchParams({ code_challenge: codeChallenge, state: 's&1', port: '4711' });
  const request = parseCliLoginRequest(query)!;
  expect(buildCliCallbackUrl('t', null, request)).toBe(
    'http://127.0.0.1:4711/callback?ticket=t&state=s%261',
  );
});

test.each([
  { state: '' },
  { code_challenge: 'short' },
  { port: '' },
  { port: '70000' },
  { port: '80@evil.example' },
])('rejects a request with %j', (change) => {
  // The change comes last, so it replaces one valid value and each case fails for a single reason.
  const query = { code_challenge: codeChallenge, state: 's', port: '4711', ...change };
  expect(parseCliLoginRequest(new URLSearchParams(query))).toBeUndefined();
});

// The second state has the right form, but port 99999 is above 65535. The third lacks the "cli"
// prefix, so no port is found.
test.each([
  ['cli4711xabc', 'http://127.0.0.1:4711/callback?code=c&state=cli4711xabc'],
  ['cli99999xabc', undefined],
  ['web4711xabc', undefined],
])('for the state %s, the response of WeChat goes to %s', (state, address) => {
  expect(buildCliOAuthReturnUrl('c', null, state)).toBe(address);
});
