/*
 * Checks the order in which failure reasons are judged, and the choice between number and letter
 * for a glyph.
 */
import { expect, test } from 'vitest';
import { avatarGlyphText } from './avatarGlyphText.ts';
import { loadFailureKind } from './loadFailure.ts';

const answered = (status: number, code?: string) => ({ response: { status, data: { code } } });

// Being offline outranks a 404, and a 502 response isn't a network failure, whatever its message
// says.
test.each([
  ['offline', { online: false, cause: answered(404, 'GONE') }],
  ['offline', { cause: { code: 'ERR_NETWORK' } }],
  ['not-found', { cause: answered(404, 'GONE') }],
  ['locked', { cause: answered(403, 'REFUSED') }],
  ['load-failed', { cause: answered(500) }],
  ['load-failed', { cause: { ...answered(502), message: 'Network Error' } }],
  ['load-failed', {}],
])('returns the reason "%s" for the failure %o', (kind, failure) => {
  // The spread comes last, so a case can override `online`.
  expect(loadFailureKind({ online: true, ...failure })).toBe(kind);
});

// "Room 1234" ends in four digits, one too many for the pattern, so its first letter is used.
test.each([
  ['Speaker 12', '12'],
  ['007', '007'],
  ['Room 1234', 'R'],
  [' apple ', 'A'],
  ['李雷', '李'],
  ['𠮷野', '𠮷'],
  ['', ''],
])('shows "%s" as "%s"', (name, glyph) => {
  expect(avatarGlyphText(name)).toBe(glyph);
});
