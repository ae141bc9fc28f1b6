import type { RecorderState } from './recorderStore.ts';

/** Whether the recorder still holds something that would be lost if the page went away now. */
export const isRecorderBusy = (recorder: RecorderState): boolean =>
  recorder.recording ||
  recorder.starting ||
  recorder.stopping ||
  recorder.saving ||
  recorder.localCommitPending;
