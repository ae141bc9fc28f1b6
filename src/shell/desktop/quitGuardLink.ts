import {
  isRecorderBusy,
  isRecording,
  shouldWarnBeforeRecordingUnload,
} from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { retryPendingLocalFinalizations } from '#features/recording/lifecycle/localFinalizations.ts';
import { getLifecycleAdapter, setDesktopQuitGuard } from '#hosts/desktop/lifecycle.ts';

/**
 * The longest wait for the recording. After eight seconds, the shell asks whether to quit anyway. If the user says no
 * while this wait is still running, it would also stop the next recording.
 */
const patienceMs = 6000;

/** Stops the recording, and waits until it is saved. */
const waitUntilRecordingIdle = (): Promise<void> =>
  new Promise((resolve) => {
    const end = () => {
      clearTimeout(patience);
      unsubscribe();
      resolve();
    };
    const check = () => {
      const recorder = useRecorderStore.getState();
      // The cause "console" doesn't end the broadcast, so that it can continue after a restart.
      if (isRecording(recorder)) recorder.stopRecording('console');
      if (!isRecorderBusy(useRecorderStore.getState())) end();
    };
    const patience = setTimeout(end, patienceMs);
    const unsubscribe = useRecorderStore.subscribe(check);
    check();
  });

/** Keeps the desktop application from quitting before the recording is saved. */
export function linkDesktopQuitGuard(): () => void {
  const lifecycle = getLifecycleAdapter();
  if (!lifecycle) return () => undefined;

  const updateGuard = () => setDesktopQuitGuard(isRecorderBusy(useRecorderStore.getState()));
  updateGuard();
  const stops = [
    useRecorderStore.subscribe(updateGuard),
    lifecycle.onPrepareQuit(async () => {
      retryPendingLocalFinalizations();
      await waitUntilRecordingIdle();
      // Without a network, saving takes longer. If the sound is on this device, the next start uploads it.
      if (!shouldWarnBeforeRecordingUnload(useRecorderStore.getState()))
        lifecycle.recordingSafeToQuit();
    }),
  ];
  return () => stops.forEach((stop) => stop());
}
