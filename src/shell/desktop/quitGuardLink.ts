import { retryPendingLocalFinalizations } from '#features/recording/lifecycle/localFinalizations.ts';
import { isRecorderBusy, isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { getLifecycleAdapter, setDesktopQuitGuard } from '#hosts/desktop/lifecycle.ts';

/** Stops the recording, and waits until it is saved. */
const waitUntilRecordingIdle = (): Promise<void> =>
  new Promise((resolve) => {
    let unsubscribe: () => void = () => undefined;
    const check = () => {
      const recorder = useRecorderStore.getState();
      // The cause "console" doesn't end the broadcast, so that it can continue after a restart.
      if (isRecording(recorder)) recorder.stopRecording('console');
      if (isRecorderBusy(useRecorderStore.getState())) return;
      unsubscribe();
      resolve();
    };
    unsubscribe = useRecorderStore.subscribe(check);
    check();
  });

/** Keeps the desktop application from quitting before the recording is saved. */
export function linkDesktopQuitGuard(): () => void {
  const lifecycle = getLifecycleAdapter();
  if (!lifecycle) return () => undefined;

  const follow = () => setDesktopQuitGuard(isRecorderBusy(useRecorderStore.getState()));
  follow();
  const stops = [
    useRecorderStore.subscribe(follow),
    lifecycle.onPrepareQuit(async () => {
      retryPendingLocalFinalizations();
      await waitUntilRecordingIdle();
      lifecycle.recordingSafeToQuit();
    }),
  ];
  return () => stops.forEach((stop) => stop());
}
