/*
 * Checks that `fromRecord` fills in fields that a stored record lacks, and keeps fields that it
 * doesn't know.
 */
import { expect, test } from 'vitest';
import { fromRecord } from './readRecordings.ts';
import { recordMaker } from './recordJson.ts';

const record = { id: 'one', token: 'secret', startedAt: 1, segment: {}, cursor: {} };

// The unconfirmed stop also gives `audioIncomplete`, because `captureSealed` is missing and
// defaults to false, so the last sound may be lost.
test.each([
  [
    'a stop that was not confirmed',
    { pendingControl: { action: 'RECORDING_CONTROL_ACTION_STOP' } },
    { stopRequested: true, audioIncomplete: true },
  ],
  ['a deleted moment', { orphanedMomentId: 7 }, { recoveryOnly: true }],
  [
    'a start with live transcription only',
    { start: { recordingContext: { liveTranscriptionOnly: true } } },
    { liveTranscriptionOnly: true },
  ],
])('understands a record of an older version with %s', (_, stored, expected) => {
  expect(fromRecord({ ...record, ...stored }, false)).toMatchObject(expected);
});

test('keeps the fields that a newer version has stored', () => {
  const newer = { ...record, reason: 'from the next version' };
  expect(recordMaker()(fromRecord(newer, false))).toMatchObject({ reason: newer.reason });
});
