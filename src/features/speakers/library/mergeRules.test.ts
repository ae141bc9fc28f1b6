import { expect, test } from 'vitest';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { mergeBlockReason, needsSelfConfirmation, orderMergePair } from './mergeRules.ts';

const voice = (more: Partial<Voiceprint> = {}) =>
  ({
    status: 'active',
    subject: 'other',
    sample_count: 1,
    content_revision: '1',
    ...more,
  }) as Voiceprint;
const own = voice({ subject: 'self' });
const linked = (linked_relation_id: string) => voice({ linked_relation_id });

test.each([
  ['two alike', voice(), voice(), undefined],
  ['one that is gone', voice(), voice({ status: 'deleted' }), 'inactive'],
  ['two people', linked('a'), linked('b'), 'relation'],
  ['a person and nobody', linked('a'), voice(), undefined],
  ['a person and the user', own, linked('a'), 'relation'],
  ['too many samples', voice({ sample_count: 20 }), voice({ sample_count: 20 }), 'samples'],
  ['one that is not known well', voice(), voice({ content_revision: undefined }), 'stale'],
])('%s: %#', (_, one, other, reason) => {
  expect(mergeBlockReason(one, other)).toBe(reason);
});

test('the user’s own voiceprint stays, and gets samples of others only when they say so', () => {
  const other = voice();
  expect(orderMergePair(own, other)).toEqual([other, own]);
  expect(orderMergePair(other, own)).toEqual([other, own]);
  expect(needsSelfConfirmation(own, other)).toBe(true);
  expect(needsSelfConfirmation(other, voice())).toBe(false);
});
