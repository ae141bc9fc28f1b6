/*
 * Checks the merge rules on minimal voiceprints: which reason blocks a merge, which voiceprint
 * becomes the target, and when the user must confirm.
 */
import { expect, test } from 'vitest';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { mergeBlockReason, needsSelfConfirmation, orderMergePair } from './mergeRules.ts';

/**
 * Holds just the fields that the rules need, hence the cast. Two of these defaults can be merged,
 * so each blocked case differs only in what it tests.
 */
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

// For example, 20 + 20 = 40 samples exceed the limit of 32. The user's own voiceprint blocks a
// linked one even though it has no link itself.
test.each([
  ['two similar voiceprints', voice(), voice(), undefined],
  ['a deleted voiceprint', voice(), voice({ status: 'deleted' }), 'inactive'],
  ['different people', linked('a'), linked('b'), 'relation'],
  ['only one is linked to a person', linked('a'), voice(), undefined],
  ['another person and the user', own, linked('a'), 'relation'],
  ['too many samples', voice({ sample_count: 20 }), voice({ sample_count: 20 }), 'samples'],
  ['an unknown revision', voice(), voice({ content_revision: undefined }), 'stale'],
])('returns the reason against a merge: %s (%#)', (_, one, other, reason) => {
  expect(mergeBlockReason(one, other)).toBe(reason);
});

// Both argument orders are tried, as the target must not depend on them.
test("merges into the user’s own voiceprint, and asks before adding another person's samples", () => {
  const other = voice();
  expect(orderMergePair(own, other)).toEqual([other, own]);
  expect(orderMergePair(other, own)).toEqual([other, own]);
  expect(needsSelfConfirmation(own, other)).toBe(true);
  expect(needsSelfConfirmation(other, voice())).toBe(false);
});
