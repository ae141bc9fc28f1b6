import { expect, test } from 'vitest';
import { ReportedFailure } from '#transport/failures/errors.ts';
import type { RecordingUploadRecoveryRecord } from '../record/copy.ts';
import { copyAfterFailure } from './afterFailure.ts';

const copy = { tries: 3 } as RecordingUploadRecoveryRecord;
const answer = (status: number) => new ReportedFailure('told', {}, status);

test.each([
  ['a busy service says why, and is asked again', answer(503), true, 'ACTION_REQUIRED', true],
  ['one that refuses leaves it to the user', answer(400), true, 'ACTION_REQUIRED', false],
  ['a lost network needs no word', new Error('Failed to fetch'), true, 'WAITING_FOR_NETWORK', true],
  ['nor does a device without one', answer(400), false, 'WAITING_FOR_NETWORK', true],
])('%s', (_, failure, isOnline, state, goesOn) => {
  const noted = copyAfterFailure(copy, failure, isOnline);
  expect(noted).toMatchObject({ state, tries: 4 });
  expect(noted.lastError !== undefined).toBe(state === 'ACTION_REQUIRED');
  expect(noted.nextTryAt !== undefined).toBe(goesOn);
});
