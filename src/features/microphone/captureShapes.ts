import type { MicrophoneDevice } from './devices/devices.ts';

export type RecordingSource = 'microphone' | 'system' | 'mixed';

/** The open inputs of a recording, as one mono stream. */
export interface RecordingCapture {
  readonly stream: MediaStream;
  /** Absent while only the sound of the device is recorded. */
  readonly microphone?: MicrophoneDevice;
  /** No audio context runs here, so that nothing but the recorder can hear the stream. */
  readonly isPlain?: boolean;
  /** In Hz, where the sound is mixed. */
  readonly sampleRate?: number;
  /** How far the stream is behind the microphone, in milliseconds. Absent where nothing is mixed. */
  readonly mixingMs?: number;
  /** How far the sound of the device is behind what is heard, in milliseconds. Absent where it is not. */
  behindMs?(): number;
  /** Lets nobody be heard, also after a pause, while the sound of the device goes on. Absent where nothing is mixed. */
  muteMicrophone?(isMuted: boolean): void;
  /** Hears nobody any more, while sound of the device that is late still comes in. Absent without a microphone. */
  releaseMicrophone?(): void;
  pauseMicrophone(): void;
  /** Absent where the input cannot be opened again. */
  resumeMicrophone?(): Promise<MicrophoneDevice | undefined>;
  /** Safe to call more than once. */
  cleanup(): void;
}

/** What writes the recording's file: the browser's own recorder, or one of the device in its shape. */
export interface CaptureRecorder {
  readonly state: RecordingState;
  readonly mimeType: string;
  readonly stream: MediaStream;
  ondataavailable: ((event: { data: Blob }) => void) | null;
  onerror: ((event: Event) => void) | null;
  onstop: (() => void) | null;
  start(timeslice?: number): void;
  /** Hands over what was recorded since the last piece. Absent where the device itself keeps it. */
  requestData?(): void;
  pause(): void;
  resume(): void;
  stop(): void;
}
