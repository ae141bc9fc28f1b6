import type { RecorderPauseReason } from './pauseReasons.ts';

/**
 * The sound of a conference, which is recorded and transcribed in place of the microphone. Either a stream, or a
 * function that creates the stream from the microphone's stream.
 */
export type ProgramStream =
  | MediaStream
  | ((microphone: MediaStream) => MediaStream | Promise<MediaStream>);

export interface StartRequest {
  /** Set to begin a new recording even if an earlier one could be continued. */
  startNew?: boolean;
  /** The id of the earlier recording that the user has chosen to continue. */
  continuedId?: string;
  /** When the user pressed "Record", in milliseconds since the epoch. Defaults to now. */
  askedAt?: number;
  programStream?: ProgramStream;
  /** The delay of `programStream` behind the microphone. */
  programBehindMs?: number;
}

/**
 * The cause of a stop that the user hasn't requested. "broken": the encoder has failed. "service": the service has
 * ended the recording. "console": the console of a broadcast has ended the recording, or the desktop application quits.
 */
export type StopCause = 'broken' | 'service' | 'console';

/** The actions that start, change and end a recording. They are implemented in `recording/recorderActions.ts`. */
export interface RecorderActions {
  startRecording(request?: StartRequest): Promise<void>;
  /** Pauses the recording. Without a reason, the pause counts as made by the user. */
  pauseRecording(reason?: RecorderPauseReason): void;
  resumeRecording(): Promise<void>;
  /**
   * Pauses a recording whose input was lost or whose page is being closed. Ends the recording if it can't continue
   * later.
   */
  interruptRecording(reason?: RecorderPauseReason): void;
  /** Ends the recording. Without a cause, the stop counts as made by the user. */
  stopRecording(cause?: StopCause): void;
  setTranscriptLanguage(language: string): Promise<void>;
  retryRealtimeTranscription(): void;
  retryConferenceAttachment(): Promise<void>;
}

let load = (): Promise<RecorderActions> =>
  Promise.reject(new Error('registerRecorderActions has not been called'));
let actions: RecorderActions | undefined;

/**
 * Sets the function that loads the recorder's actions. Called once at start-up, because this feature may not import the
 * one that implements them.
 */
export function registerRecorderActions(loadActions: () => Promise<RecorderActions>): void {
  load = loadActions;
}

/** Loads the recorder's actions. Called before the click on "Record", so that the recording begins at once. */
export const prepareRecorder = async (): Promise<RecorderActions> => (actions ??= await load());

/** Returns the recorder's actions, or undefined if they haven't been loaded. In that case, there is no recording. */
export const preparedRecorder = (): RecorderActions | undefined => actions;
