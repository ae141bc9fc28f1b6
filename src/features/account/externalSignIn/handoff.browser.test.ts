/*
 * Exercises the two halves of a sign-in that leaves the page: one call stores a pending record,
 * and a later call trades the returned state for it. The cases check that a record is used up by a
 * match, expires, and survives a wrong state in the link and mini program flows. Storage is
 * cleared before each test, because the records would otherwise carry over.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { createMiniProgramLoginAttempt, takeMiniProgramLoginAttempt } from './miniProgramLogin.ts';
import {
  buildDesktopWechatLink,
  checkWechatPendingState,
  createDesktopWechatState,
  createWechatBindState,
  createWechatLoginState,
  takeDesktopWechatReturn,
} from './wechatStates.ts';

const minutes = 60_000;

beforeEach(() => {
  localStorage.clear();
  // Vitest runs the returned function after the test, so a fake clock doesn't reach the next one.
  return () => vi.useRealTimers();
});

test('accepts a state from WeChat only once, and only for a short time', () => {
  const state = createWechatLoginState();
  // The first check already removes the record, so the second finds nothing to compare with.
  expect([checkWechatPendingState(state), checkWechatPendingState(state)]).toEqual([true, false]);
  const late = createWechatBindState();
  // The age is now at least 600,000 ms, and an age equal to the lifetime already counts as
  // expired.
  vi.useFakeTimers({ now: Date.now() + 10 * minutes });
  expect(checkWechatPendingState(late)).toBe(false);
});

test('the desktop application accepts only the link with its own state, and only once', () => {
  const state = createDesktopWechatState('bind');
  const link = buildDesktopWechatLink('c&1', state);
  // Changes the last hex digit to a different one in every case: "0" becomes "1", and anything
  // else becomes "0".
  const forged = state.replace(/.$/, (last) => (last === '0' ? '1' : '0'));
  // A wrong state must leave the pending record in place, or the genuine link below would fail.
  expect(takeDesktopWechatReturn(buildDesktopWechatLink('c', forged))).toBeUndefined();
  expect(takeDesktopWechatReturn(link)).toEqual({ intent: 'bind', code: 'c&1' });
  expect(takeDesktopWechatReturn(link)).toBeUndefined();
});

test('discards a pending WeChat binding when the session ends', () => {
  const link = buildDesktopWechatLink('c', createDesktopWechatState('bind'));
  resetSession();
  expect(takeDesktopWechatReturn(link)).toBeUndefined();
});

test('the desktop application ignores a WeChat link if no sign-in is pending', () => {
  expect(takeDesktopWechatReturn('vorlane://wechat?code=c')).toBeUndefined();
});

test('gives the mini program only the hash of the verifier, and accepts each state once', async () => {
  const { state, challenge } = createMiniProgramLoginAttempt('//evil.example');
  expect(takeMiniProgramLoginAttempt(`${state}x`)).toBeUndefined();
  const { verifier, returnTo } = takeMiniProgramLoginAttempt(state)!;
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier));
  const base64 = btoa(String.fromCharCode(...new Uint8Array(digest)));
  // 32 bytes give 44 Base64 characters with a single "=" at the end, so one replacement is enough.
  expect(challenge).toBe(base64.replaceAll('+', '-').replaceAll('/', '_').replace('=', ''));
  expect(returnTo).toBe('/');
  expect(takeMiniProgramLoginAttempt(state)).toBeUndefined();
});

// At -1 ms the clock has gone back and 300,001 ms remain, more than the lifetime allows. At 5
// minutes exactly 0 ms remain, which is too late.
test.each([-1, 5 * minutes])('rejects a sign-in attempt that is %i ms old', (age) => {
  vi.useFakeTimers();
  const { state } = createMiniProgramLoginAttempt('/');
  vi.setSystemTime(Date.now() + age);
  expect(takeMiniProgramLoginAttempt(state)).toBeUndefined();
});
