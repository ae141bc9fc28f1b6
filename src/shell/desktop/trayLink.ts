import { isCapturing } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { getTrayAdapter } from '#hosts/desktop/tray.ts';
import { appRoutes } from '#routing/paths.ts';

/** Waits until the previous recording has ended, because a recording that starts earlier would fail. */
function untilStopped(): Promise<void> {
  if (useRecorderStore.getState().phase !== 'stopping') return Promise.resolve();
  return new Promise((resolve) => {
    const stop = useRecorderStore.subscribe(({ phase }) => {
      if (phase === 'stopping') return;
      stop();
      resolve();
    });
  });
}

/** Lets the user start and finish a recording from the tray. */
export function linkDesktopTray(navigate: (path: string) => void): () => void {
  const tray = getTrayAdapter();
  if (!tray) return () => undefined;

  let reportedActive: boolean | undefined;
  const reportRecording = () => {
    const active = isCapturing(useRecorderStore.getState());
    if (active !== reportedActive) tray.updateRecordingState({ active });
    reportedActive = active;
  };
  reportRecording();
  const stops = [
    useRecorderStore.subscribe(reportRecording),
    tray.onStartRecording(async () => {
      const askedAt = Date.now();
      navigate(appRoutes.record);
      await untilStopped();
      const { setConferenceTarget, startRecording } = useRecorderStore.getState();
      // A conference session may still be chosen as the target. Remove it, so that its audience can't read this
      // recording.
      setConferenceTarget(undefined);
      void startRecording({ askedAt });
    }),
    tray.onFinishRecording?.(() => useRecorderStore.getState().stopRecording()),
  ];
  return () => stops.forEach((stop) => stop?.());
}
