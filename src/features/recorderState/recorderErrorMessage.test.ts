import { expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import type { TextKey } from '#i18n/keys.ts';
import { idleRecorder } from './emptyRecorder.ts';
import { recorderErrorMessage } from './recorderErrorMessage.ts';
import { writeRecorder } from './recorderStore.ts';
import type { RecorderState } from './state.ts';

const late = Object.assign(new Error('late'), { name: 'RecordingControlWaitTimeout' });

test.each<[string, Partial<RecorderState>, TextKey]>([
  ['a start', { phase: 'starting', resumeStage: 'preparing' }, 'errors.recordingStartFailed'],
  [
    'taking up an earlier recording',
    { phase: 'starting', resumeStage: 'attaching' },
    'errors.recordingContinuationUnavailable',
  ],
  ['while it records', { phase: 'recording' }, 'microphone.resumePending'],
  ['the end of a pause', { phase: 'paused' }, 'microphone.stillPaused'],
  ['a stop', { phase: 'stopping' }, 'errors.recordingInterrupted'],
])('a service that does not answer %s is told as that', (_, state, key) => {
  writeRecorder({ ...idleRecorder(), ...state });
  expect(recorderErrorMessage(late)).toBe(t(key));
});

test('a device without room is not taken for a service that does not answer', () => {
  writeRecorder({ ...idleRecorder(), phase: 'recording' });
  const full = new DOMException('The disk is full', 'QuotaExceededError');
  expect(recorderErrorMessage(full)).toBe(t('errors.chunkSaveFailed'));
});

test('a missing microphone is told in the user’s words, also where the failure is no Error', () => {
  const failure = { name: 'OverconstrainedError', message: 'Invalid constraint' };
  expect(recorderErrorMessage(failure)).toBe(t('errors.micNotFound'));
});
