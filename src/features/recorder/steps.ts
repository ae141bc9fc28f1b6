import type { RecordingControl } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { RecorderPauseReason } from './pauseReasons.ts';

/** The sound of a conference's programme, made from that of the microphone where it needs one. */
export type ProgramStream =
  | MediaStream
  | ((microphone: MediaStream) => MediaStream | Promise<MediaStream>);

export interface StartRequest {
  /** Even if an earlier recording could be continued. */
  startNew?: boolean;
  /** What is transcribed in place of the microphone, for a conference. */
  programStream?: ProgramStream;
}

export interface StopOptions {
  /** An interrupted recording that the service manages pauses, and can go on later. */
  reason?: 'completed' | 'interrupted';
  pauseReason?: RecorderPauseReason;
  /** Some of the audio is missing, so that even an interrupted recording has to end. */
  isIncomplete?: boolean;
  /** The service itself has ended the recording. */
  isEndedByService?: boolean;
}

/** Everything that can happen to a recording. */
export interface RecorderSteps {
  start(request: StartRequest): Promise<void>;
  pause(reason?: RecorderPauseReason, pending?: RecordingControl): void;
  resume(): Promise<void>;
  stop(options: StopOptions): void;
  retryCaptureIntent(options: { immediate?: boolean }): void;
  setTranscriptLanguage(language: string): Promise<void>;
  retryTranscription(): void;
  retryConferenceAttachment(): void;
  forgetRecording(): void;
}

let load = (): Promise<RecorderSteps> => Promise.reject(new Error('No recorder steps registered'));

/** Called once at start-up. The steps stand above all that they use, this store included. */
export function registerRecorderSteps(loadSteps: () => Promise<RecorderSteps>): void {
  load = loadSteps;
}

export const loadRecorderSteps = (): Promise<RecorderSteps> => load();
