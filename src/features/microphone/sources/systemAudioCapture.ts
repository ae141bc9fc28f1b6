import { microphoneSelectionCancelled } from '../devices/devices.ts';

/** The sound that the device plays, as one mono track that lasts while its sources come and go. */
export interface SystemAudioCapture {
  readonly stream: MediaStream;
  readonly behindMs?: () => number;
  /** Opens it again where it was lost. Absent where the user is asked for that before. */
  readonly reopen?: () => Promise<void>;
  /** Goes on with what is played now, after a pause. */
  readonly skipToNow?: () => void;
  /** Safe to call more than once. */
  readonly cleanup: () => void;
}

/** What a capture tells while it runs, and what ends its opening. */
export interface CaptureOptions {
  signal?: AbortSignal;
  /** How the browser is to treat what the microphone hears; absent for its own choice, which suits a call. */
  microphoneSound?: MediaTrackConstraints;
  /** The system's sound has stopped, as the message says. `restore` asks for it again, and connects it to the same stream. */
  onSystemInterrupted?: (restore: () => Promise<void>, message: string) => void;
  /** It is back, without anybody having asked for it. */
  onSystemRestored?: () => void;
  /** The microphone is gone. The capture goes on with silence until it is resumed. */
  onMicrophoneInterrupted?: () => void;
  /** Somebody has muted the microphone, or lets it hear again. The capture goes on. */
  onMicrophoneMuted?: (isMuted: boolean) => void;
  /** The browser has stopped all that is recorded, or lets it go on. */
  onStandstill?: (standsStill: boolean) => void;
}

/** Opens a capture, and leaves nothing open when that fails or is given up. */
export async function openOrCleanUp(
  capture: SystemAudioCapture,
  open: () => Promise<void>,
  signal?: AbortSignal,
): Promise<SystemAudioCapture> {
  signal?.addEventListener('abort', capture.cleanup);
  try {
    if (signal?.aborted) throw microphoneSelectionCancelled();
    await open();
    return capture;
  } catch (failure) {
    capture.cleanup();
    throw failure;
  } finally {
    signal?.removeEventListener('abort', capture.cleanup);
  }
}
