/*
 * Checks that invisible marks, unusual hyphens and typing habits don't lead to a different
 * identifier.
 */
import { expect, test } from 'vitest';
import { plainIdentifier } from './plainIdentifier.ts';

// In the last row, the hyphen and the joiner mark between Arabic letters belong to the address and
// must stay.
test.each([
  ['\u202d138 0013 8000\u202c', '13800138000'],
  ['\u202a+86 138‑0013‑8000\u202c', '13800138000'],
  ['(+86) 138-0013-8000', '13800138000'],
  ['+1 (555) 010-0199', '+15550100199'],
  ['sam@example。com', 'sam@example.com'],
  ['\u200b sam\u200c@example.com\u00a0', 'sam@example.com'],
  ['sa\u00ad\u200dm@example.com', 'sam@example.com'],
  [
    'a-b@\u0646\u0627\u0645\u0647\u200c\u0627\u06cc.example',
    'a-b@\u0646\u0627\u0645\u0647\u200c\u0627\u06cc.example',
  ],
])('%j identifies the account %j', (typed, identifier) => {
  expect(plainIdentifier(typed)).toBe(identifier);
});
