import type { RecorderPauseReason } from './pauseReasons.ts';

/** The sound of a conference's programme, made from that of the microphone where it needs one. */
export type ProgramStream =
  | MediaStream
  | ((microphone: MediaStream) => MediaStream | Promise<MediaStream>);

export interface StartRequest {
  /** Even if an earlier recording could be continued. */
  startNew?: boolean;
  /** The earlier recording that the user has chosen to continue. */
  continuedId?: string;
  /** In milliseconds since the epoch, if that was not just now. */
  askedAt?: number;
  /** What is transcribed in place of the microphone, for a conference. */
  programStream?: ProgramStream;
  /** How far that is behind the microphone, in milliseconds. */
  programBehindMs?: number;
}

/**
 * Who ends a recording, if not the user: its recorder, which has broken, the service, or the console of its broadcast,
 * which decides about that, too. The desktop application ends it as the console does when it quits.
 */
export type StopCause = 'broken' | 'service' | 'console';

/** Everything that can happen to a recording. */
export interface RecorderActions {
  startRecording(request?: StartRequest): Promise<void>;
  /** Without a reason it was the user. */
  pauseRecording(reason?: RecorderPauseReason): void;
  resumeRecording(): Promise<void>;
  /** Something that it needs is gone: pauses what can go on later, and ends the rest. */
  interruptRecording(reason?: RecorderPauseReason): void;
  /** Without a cause it was the user. */
  stopRecording(cause?: StopCause): void;
  setTranscriptLanguage(language: string): Promise<void>;
  retryRealtimeTranscription(): void;
  retryConferenceAttachment(): Promise<void>;
}

let load = (): Promise<RecorderActions> =>
  Promise.reject(new Error('No recorder actions registered'));
let actions: RecorderActions | undefined;

/** Called once at start-up. What carries them out stands above all that it uses, the store of the recorder included. */
export function registerRecorderActions(loadActions: () => Promise<RecorderActions>): void {
  load = loadActions;
}

/** Loads all that a recording needs, ahead of the click that starts it. */
export const prepareRecorder = async (): Promise<RecorderActions> => (actions ??= await load());

/** Absent until somebody wants to record: what acts on a running recording has nothing to do until then. */
export const preparedRecorder = (): RecorderActions | undefined => actions;
