import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

const isRecordingNow = () => useRecorderStore.getState().phase === 'recording';

let recorded: Promise<void> | undefined;

/** Returns a promise that settles when the recording ends or pauses. Undefined if nothing is being recorded. */
export function untilRecordingEnds(): Promise<void> | undefined {
  if (!isRecordingNow()) return undefined;
  return (recorded ??= new Promise((resolve) => {
    const forget = useRecorderStore.subscribe(() => {
      if (isRecordingNow()) return;
      forget();
      recorded = undefined;
      resolve();
    });
  }));
}
