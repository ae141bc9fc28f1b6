/*
 * Lists the steps of a recording with their parameters and results.
 */
import type { RecordingControl } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { RecorderPauseReason } from './controls/pauseReasons.ts';
import type { ProgramStream, StopOptions } from './recorderStore.ts';

/**
 * The return type `never` fits every signature below, so each step can end in this call. The async
 * steps turn the error into a rejected promise, while the others throw it during the call, before
 * the caller gets anything back.
 */
const missing = (): never => {
  throw new Error('Not there yet');
};

/** Everything that can happen to a recording. */
export const recorderSteps = {
  start: async (_options: { startNew?: boolean; programStream?: ProgramStream }) => missing(),
  pause: (_reason?: RecorderPauseReason, _pending?: RecordingControl): void => missing(),
  resume: async () => missing(),
  stop: (_options: StopOptions): void => missing(),
  retryCaptureIntent: (_options: { immediate?: boolean }): void => missing(),
  setTranscriptLanguage: async (_language: string): Promise<void> => missing(),
  retryConferenceAttachment: (): void => missing(),
  retryTranscription: (): void => missing(),
  forgetRecording: (): void => missing(),
};
