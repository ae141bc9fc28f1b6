/*
 * Checks which text the user reads when the recorder fails. The message depends on the failure and
 * on the recorder's state, which recorderErrorMessage reads from the shared store, so the timeout
 * and full disk tests write a state before they ask for the text.
 */
import { expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import type { TextKey } from '#i18n/keys.ts';
import { idleRecorder } from './emptyRecorder.ts';
import { recorderErrorMessage } from './recorderErrorMessage.ts';
import { writeRecorder } from './recorderStore.ts';
import type { RecorderState } from './state.ts';

/**
 * The timeout is recognised by its name alone, so a plain Error with this name is enough.
 */
const late = Object.assign(new Error('late'), { name: 'RecordingControlWaitTimeout' });

test.each<[string, Partial<RecorderState>, TextKey]>([
  ['a start', { phase: 'starting', resumeStage: 'preparing' }, 'errors.recordingStartFailed'],
  [
    'continuing an earlier recording',
    { phase: 'starting', resumeStage: 'attaching' },
    'errors.recordingContinuationUnavailable',
  ],
  ['reconnecting during a recording', { phase: 'recording' }, 'microphone.resumePending'],
  ['the end of a pause', { phase: 'paused' }, 'microphone.stillPaused'],
  ['a stop', { phase: 'stopping' }, 'errors.recordingInterrupted'],
])('a timeout of the service names the step that has failed: %s', (_, state, key) => {
  // The cases share one store and a write merges into it, so each starts from the idle state.
  writeRecorder({ ...idleRecorder(), ...state });
  expect(recorderErrorMessage(late)).toBe(t(key));
});

test('a full disk is not reported as a timeout of the service', () => {
  // In this phase a timeout would give 'microphone.resumePending', so the test also proves that
  // the disk is checked before the step.
  writeRecorder({ ...idleRecorder(), phase: 'recording' });
  const full = new DOMException('The disk is full', 'QuotaExceededError');
  expect(recorderErrorMessage(full)).toBe(t('errors.chunkSaveFailed'));
});

test('explains a missing microphone, even if the failure is no instance of Error', () => {
  const failure = { name: 'OverconstrainedError', message: 'Invalid constraint' };
  expect(recorderErrorMessage(failure)).toBe(t('errors.micNotFound'));
});
