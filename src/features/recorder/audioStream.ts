import { useRecorderStore } from './recorderStore.ts';
import { running } from './running.ts';

/** What is being recorded, for whoever wants to hear it too. */
export const activeRecordingAudioStream = (): MediaStream | undefined =>
  useRecorderStore.getState().recording ? running.capture.stream : undefined;
