/*
 * Runs a real recording against the test service and a double of the desktop shell, and checks
 * that a request to quit stops and saves it. The quit guard must be linked first, because it
 * follows the recorder and answers `prepareQuit`.
 */
import { expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { recorderActions } from '#features/recording/recorderActions.ts';

registerRecorderActions(async () => recorderActions);

/**
 * Static imports would be evaluated before this call, so the modules below are imported
 * dynamically.
 */
const desktop = installDesktopShell();
const { useAuthStore } = await import('#features/account/session/authStore.ts');
const { useRecorderStore } = await import('#features/recorderState/recorderStore.ts');
const { linkDesktopQuitGuard } = await import('./quitGuardLink.ts');

const recorder = useRecorderStore.getState;

test('saves a running recording before the application quits', async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  linkDesktopQuitGuard();
  await recorder().startRecording({ startNew: true });
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
  const guard = () => desktop.inputsOf('SystemShell.preventQuit').at(-1);
  expect(guard()).toMatchObject({ waitMs: 8000 });
  desktop.emit('SystemShell', 'prepareQuit');
  // The guard is released some time after the request, once the recording has been stopped, so
  // this has to poll.
  await expect.poll(guard).toEqual({ reason: null });
  expect(recorder().lastSavedMomentId).toBeDefined();
});
