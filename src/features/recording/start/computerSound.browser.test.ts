import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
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

test('the microphone is recorded on when the sound of the computer goes, which can be had again', async () => {
  const host = installDesktopShell({ microphone: 'granted' });
  const sessions = () => host.inputsOf('SystemAudio.start') as { sessionId: string }[];
  /** The computer plays something once it is asked for the sound again. */
  async function play(times: number): Promise<void> {
    await expect.poll(sessions).toHaveLength(times);
    host.emit('SystemAudio', 'data', { ...sessions().at(-1), pcm: toBase64(new Uint8Array(4)) });
  }
  const lose = () =>
    host.emit('SystemAudio', 'error', { ...sessions().at(-1), reason: 'interrupted' });

  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  // Browsers play nothing before the user has done something.
  await userEvent.click(document.body);
  recorder().setSource('mixed');
  await Promise.all([recorder().startRecording({ startNew: true }), play(1)]);
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });

  lose();
  await expect.poll(() => recorder().systemAudioLoss).toBe(t('errors.systemAudioFailed'));
  expect(recorder().phase).toBe('recording');
  await Promise.all([recorder().restoreSystemAudio!(), play(2)]);
  expect(recorder()).toMatchObject({ phase: 'recording', restoreSystemAudio: undefined });

  // A pause brings it back, too.
  lose();
  await expect.poll(() => recorder().restoreSystemAudio).toBeDefined();
  recorder().pauseRecording();
  await Promise.all([recorder().resumeRecording(), play(3)]);
  await expect.poll(() => recorder().restoreSystemAudio).toBeUndefined();

  // Another source is chosen in another window, for the next recording.
  localStorage.setItem('vorlane.recording-source', 'system');
  window.dispatchEvent(new StorageEvent('storage', { key: 'vorlane.recording-source' }));
  // Whoever looks only afterwards still reads that something is missing.
  lose();
  await expect.poll(() => recorder().restoreSystemAudio).toBeDefined();
  recorder().stopRecording();
  expect(recorder()).toMatchObject({
    source: 'mixed',
    restoreSystemAudio: undefined,
    systemAudioLoss: t('errors.systemAudioFailed'),
  });
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false, source: 'system' });
});
