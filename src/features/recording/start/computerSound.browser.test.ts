/*
 * Runs the recorder against a simulated desktop shell, which hands out system audio and microphone
 * permission on command. The first test loses the system audio of a mixed recording three times,
 * and gets it back by the restore action, by the end of a pause, and finally not at all. The
 * second one ends a start while the permission question is still open. Both drive the recorder
 * through its store and then read the outcome from the same store.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { toBase64 } from '#hosts/base64.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { t } from '#i18n/texts.ts';
import { recorderActions } from '../recorderActions.ts';

registerRecorderActions(async () => recorderActions);

const recorder = useRecorderStore.getState;

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});

test('keeps recording the microphone when system audio is lost, and can capture the system audio again', async () => {
  const host = installDesktopShell({ microphone: 'granted' });
  const sessions = () => host.inputsOf('SystemAudio.start') as { sessionId: string }[];
  /** Waits until the client has requested system audio this number of times, and then plays something. */
  async function play(times: number): Promise<void> {
    // The count covers the whole test and is never reset: the start makes request 1, the restore
    // action 2, and the end of the pause 3.
    await expect.poll(sessions).toHaveLength(times);
    // Sound has to carry the id of the latest session, because each new capture opens another one.
    host.emit('SystemAudio', 'data', { ...sessions().at(-1), pcm: toBase64(new Uint8Array(4)) });
  }
  const lose = () =>
    host.emit('SystemAudio', 'error', { ...sessions().at(-1), reason: 'interrupted' });

  // Browsers play sound only after the user has interacted with the page.
  await userEvent.click(document.body);
  recorder().setSource('mixed');
  // `play` waits for a request that only the start makes, so both have to run at the same time.
  // Awaiting `play` first would never get past its poll.
  await Promise.all([recorder().startRecording({ startNew: true }), play(1)]);
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });

  // The microphone still delivers sound in a mixed recording, so the loss leaves the phase alone
  // and only offers to restore the system audio. With system audio as the only source, it would
  // interrupt the recording.
  lose();
  await expect.poll(() => recorder().systemAudioLoss).toBe(t('errors.systemAudioFailed'));
  expect(recorder().phase).toBe('recording');
  await Promise.all([recorder().restoreSystemAudio!(), play(2)]);
  expect(recorder()).toMatchObject({ phase: 'recording', restoreSystemAudio: undefined });

  // The end of a pause captures the system audio again, too.
  lose();
  // The loss has to be noticed before the pause, or else resuming would have nothing to capture
  // again.
  await expect.poll(() => recorder().restoreSystemAudio).toBeDefined();
  recorder().pauseRecording();
  await Promise.all([recorder().resumeRecording(), play(3)]);
  await expect.poll(() => recorder().restoreSystemAudio).toBeUndefined();

  // In another window, the user chooses another source for the next recording.
  localStorage.setItem('vorlane.recording-source', 'system');
  // Browsers send `storage` events only to the other windows, so the test has to dispatch one
  // itself.
  window.dispatchEvent(new StorageEvent('storage', { key: 'vorlane.recording-source' }));
  // The message about missing sound stays after the recording has ended.
  lose();
  await expect.poll(() => recorder().restoreSystemAudio).toBeDefined();
  recorder().stopRecording();
  // Right after the stop, the offer to restore is withdrawn, but the recording keeps its own
  // source. The choice from the other window applies once the recorder is idle.
  expect(recorder()).toMatchObject({
    source: 'mixed',
    restoreSystemAudio: undefined,
    systemAudioLoss: t('errors.systemAudioFailed'),
  });
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false, source: 'system' });
});

test('does not record if the user allows the microphone only after they have ended the start', async () => {
  const host = installDesktopShell({ microphone: 'prompt' });
  // The promise runs its callback at once, so `allow` is set before anything can call it.
  let allow!: (answer: object) => void;
  host.answer('Permissions.request', new Promise((resolve) => (allow = resolve)));
  recorder().setSource('microphone');
  const start = recorder().startRecording({ startNew: true });
  // Makes sure that the stop arrives while the permission question is open, and not before the
  // start has got that far.
  await expect.poll(() => host.inputsOf('Permissions.request')).toHaveLength(1);
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', error: undefined });
  allow({ microphone: 'granted' });
  // The late permission lets the start run to its end. Only then does the idle phase prove that
  // nothing was recorded.
  await start;
  expect(recorder().phase).toBe('idle');
});
