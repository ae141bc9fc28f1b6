/*
 * Checks how a stored copy becomes an upload plan, and which plan a partial copy may go on with.
 * The cases change a few fields of one valid source, so a refusal comes from the change alone.
 */
import { expect, test } from 'vitest';
import type { RecoverySource } from './partialPlan.ts';
import { matchesPartialRecoveryPlan } from './partialPlan.ts';
import { buildRecordingMultipartPlan } from './plan.ts';

const mebibyte = 1024 * 1024;
/**
 * Planning needs only these fields, so even a file of 2049 MiB takes no memory here.
 */
const fileOf = (size: number, type = 'audio/webm;codecs=opus') =>
  ({ name: 'talk.webm', type, size }) as File;

const source: RecoverySource = {
  recoveryId: 'copy',
  ownerId: 7,
  file: fileOf(20 * mebibyte),
  assetId: undefined,
  durationSec: 90,
  realtimeFinalized: true,
  partial: false,
  momentId: 5,
  fallbackMoment: undefined,
  requiresNewMomentConfirmation: false,
  segmentedLocalId: undefined,
};

test('a long copy is cut into parts without a gap, for the moment that it belongs to', () => {
  const { manifest, parts } = buildRecordingMultipartPlan(source, 'local');
  // 20 MiB gives two parts of 8 and a last one with the remaining 4.
  expect(parts.map(({ sizeBytes }) => sizeBytes / mebibyte)).toEqual([8, 8, 4]);
  expect(manifest).toMatchObject({
    mimeType: 'audio/webm',
    multipartPartCount: 3,
    target: { momentId: 5, realtimeFinalized: true },
  });
});

// The last row leaves neither a moment nor a fallback moment.
test.each([
  ['nothing recorded', { file: fileOf(0) }],
  ['more than can be sent', { file: fileOf(2049 * mebibyte) }],
  ['longer than a day', { durationSec: 24 * 3600 + 1 }],
  ['a kind that cannot be cut', { file: fileOf(9, 'audio/ogg') }],
  ['no place to go', { momentId: undefined }],
])('%s is refused before anything is stored', (_, change) => {
  expect(() => buildRecordingMultipartPlan({ ...source, ...change }, 'local')).toThrow();
});

test('a part of a recording never goes on with the upload of the whole', () => {
  const fallbackMoment = { title: 'Part', occurredAt: '2026-03-05T10:00:00Z', idempotencyKey: 'p' };
  // `realtimeFinalized` is still true here, yet a match requires false in the target, so the plan
  // has to reset it for a part.
  const partial = { ...source, partial: true, momentId: undefined, fallbackMoment };
  const { manifest } = buildRecordingMultipartPlan(partial, 'local');
  expect(matchesPartialRecoveryPlan(partial, manifest)).toBe(true);
  // A target with an existing moment is enough to break the match, and so is a managed recording's
  // id.
  const whole = { ...manifest, target: { ...manifest.target, momentId: 5 } };
  expect(matchesPartialRecoveryPlan(partial, whole)).toBe(false);
  expect(matchesPartialRecoveryPlan(partial, { ...manifest, recordingId: 'managed' })).toBe(false);
});
