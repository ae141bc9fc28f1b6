/*
 * Takes one system-audio recording through a lost screen share, three tries to resume it and its
 * save, then through two starts that end idle. `share` replaces the browser's dialog: each queued
 * answer serves one call, so it is queued just before the start or resume that uses it. All steps
 * work on the same recorder store and therefore depend on their order.
 */
import { abortableDelay } from '#base/abortable.ts';
import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { playingStream } from '#features/microphone/sources/testSound.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { t } from '#i18n/texts.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { recorderActions } from '../recorderActions.ts';

registerRecorderActions(async () => recorderActions);

registerAppCallbacks({
  loadRecordingRecoveries: () => import('#features/upload/recovery/unsentRecordings.ts'),
});

const recorder = useRecorderStore.getState;
const share = vi.spyOn(navigator.mediaDevices, 'getDisplayMedia');
const refuse = async () => {
  throw new DOMException('Permission denied', 'NotAllowedError');
};
/**
 * Both helpers reject with the same `NotAllowedError`. Only the 600 ms before it separate a dialog
 * closed by the user, which leaves no error, from the instant refusal at the end, which shows
 * `systemAudioDenied`.
 */
const cancel = async () => {
  await abortableDelay(600);
  return refuse();
};

test('pauses when the user stops sharing the screen, and continues when they share it again', async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  // Browsers play sound only after the user has interacted with the page.
  await userEvent.click(document.body);
  recorder().setSource('system');

  const screen = playingStream();
  share.mockClear();
  share.mockResolvedValueOnce(screen);
  // A browser allows only one screen share for each click, so a retry must use the same one.
  await service.script('GET /realtime/recordings:capabilities', { status: 503 });
  await recorder().startRecording({ startNew: true });
  // A second call would find no queued answer and reach the browser's own `getDisplayMedia`.
  expect(share).toHaveBeenCalledOnce();
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(1);
  screen.getAudioTracks()[0]!.dispatchEvent(new Event('ended'));
  // Checked without polling, because the pause must be in the store as soon as the event has been
  // dispatched.
  expect(recorder()).toMatchObject({
    phase: 'paused',
    pauseReason: RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION,
  });
  await expect.poll(() => recorder().pausing).toBe(false);

  share.mockImplementationOnce(cancel);
  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({ phase: 'paused', error: undefined });
  // A canvas stream has a video track but no audio track, like a screen shared without its sound.
  share.mockResolvedValueOnce(document.createElement('canvas').captureStream());
  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({
    phase: 'paused',
    error: t('errors.browserSystemAudioNoTrack'),
  });
  share.mockResolvedValueOnce(playingStream());
  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  recorder().stopRecording();
  // `stopRecording` isn't awaited, and a start while a recording is under way returns without
  // doing anything.
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();

  share.mockImplementationOnce(cancel);
  await recorder().startRecording({ startNew: true });
  expect(recorder()).toMatchObject({ phase: 'idle', error: undefined });

  // A company's rule refuses at once, without a dialog.
  share.mockImplementationOnce(refuse);
  await recorder().startRecording({ startNew: true });
  expect(recorder()).toMatchObject({ phase: 'idle', error: t('errors.systemAudioDenied') });
});
