import { running } from '#features/recorder/running.ts';
import { setRecordingKeepAlive } from './keepAlive.ts';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

/** Tells the device what would be lost if it put the page to sleep now. */
export function applyRecordingKeepAlive(): void {
  const recorder = useRecorderStore.getState();
  const { inputs, source } = running.capture;
  const hearsMicrophone = inputs !== undefined && source !== 'system';
  setRecordingKeepAlive({
    active: hearsMicrophone && isRecordingUnderWay(recorder),
    finishing: recorder.saving || recorder.localCommitPending,
  });
}
