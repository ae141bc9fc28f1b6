import type { MicrophoneDevice } from './devices/devices.ts';

export type RecordingSource = 'microphone' | 'system' | 'mixed';

/** The open inputs of a recording, mixed into one mono stream. */
export interface RecordingCapture {
  readonly stream: MediaStream;
  /** Undefined if only the system audio is recorded. */
  readonly microphone?: MicrophoneDevice;
  /** Set if the browser runs no audio context, so that only a `MediaRecorder` can read the stream. */
  readonly isPlain?: boolean;
  /** The sample rate of the mixed sound, in Hz. Undefined if nothing is mixed. */
  readonly sampleRate?: number;
  /** Delay of the stream behind the microphone, in milliseconds. Undefined if nothing is mixed. */
  readonly mixingMs?: number;
  /** Returns the delay of the recorded system audio, in milliseconds. Undefined if there is no such delay. */
  behindMs?(): number;
  /** Mutes the microphone, even after a pause, while the system audio continues. Undefined if nothing is mixed. */
  muteMicrophone?(isMuted: boolean): void;
  /**
   * Closes the microphone at the end of the recording, while delayed system audio still arrives. Undefined without a
   * microphone.
   */
  releaseMicrophone?(): void;
  pauseMicrophone(): void;
  /** Opens the input again after a pause. Undefined if that isn't possible. */
  resumeMicrophone?(): Promise<MicrophoneDevice | undefined>;
  /** Closes all inputs. Can be called more than once. */
  cleanup(): void;
}

/** Writes the file of a recording. This is a `MediaRecorder`, or the phone's own recorder with the same interface. */
export interface CaptureRecorder {
  readonly state: RecordingState;
  readonly mimeType: string;
  readonly stream: MediaStream;
  ondataavailable: ((event: { data: Blob }) => void) | null;
  onerror: ((event: Event) => void) | null;
  onstop: (() => void) | null;
  start(timeslice?: number): void;
  /** Delivers the sound since the last piece. Undefined if the phone itself keeps the sound. */
  requestData?(): void;
  pause(): void;
  resume(): void;
  stop(): void;
}
