import { appRoutes } from '#routing/paths.ts';
import { isCapturing } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { getTrayAdapter } from '#hosts/desktop/tray.ts';

/** While a recording still ends, no other can begin. From the tray nobody would see that. */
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

/** Lets people start and finish a recording from the tray. */
export function linkDesktopTray(navigate: (path: string) => void): () => void {
  const tray = getTrayAdapter();
  if (!tray) return () => undefined;

  let toldActive: boolean | undefined;
  const follow = () => {
    const active = isCapturing(useRecorderStore.getState());
    if (active !== toldActive) tray.updateRecordingState({ active });
    toldActive = active;
  };
  follow();
  const stops = [
    useRecorderStore.subscribe(follow),
    tray.onStartRecording(async () => {
      const askedAt = Date.now();
      navigate(appRoutes.record);
      await untilStopped();
      const { setConferenceTarget, startRecording } = useRecorderStore.getState();
      // The audience of a session that was chosen earlier must not read it.
      setConferenceTarget(undefined);
      void startRecording({ askedAt });
    }),
    tray.onFinishRecording?.(() => useRecorderStore.getState().stopRecording()),
  ];
  return () => stops.forEach((stop) => stop?.());
}
