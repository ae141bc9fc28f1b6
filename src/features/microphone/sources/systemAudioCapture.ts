import { microphoneSelectionCancelled } from '../devices/devices.ts';

/**
 * The sound that the device plays, as one mono track. The track stays the same when its source is lost and opened
 * again.
 */
export interface SystemAudioCapture {
  readonly stream: MediaStream;
  readonly behindMs?: () => number;
  /** Opens the source again after it was lost. Undefined if this needs the user's permission. */
  readonly reopen?: () => Promise<void>;
  /** After a pause, drops the sound that was played during the pause. */
  readonly skipToNow?: () => void;
  /** Releases all resources. Can be called more than once. */
  readonly cleanup: () => void;
}

export interface CaptureOptions {
  signal?: AbortSignal;
  /** The browser's settings for the microphone's sound. If undefined, the browser uses its settings for calls. */
  microphoneSound?: MediaTrackConstraints;
  /**
   * Called when the system audio has stopped, with a message for the user. `restore` opens it again in the same stream.
   */
  onSystemInterrupted?: (restore: () => Promise<void>, message: string) => void;
  /** Called when the system audio was opened again automatically. */
  onSystemRestored?: () => void;
  /** Called when the microphone is lost. The capture continues with silence until it is resumed. */
  onMicrophoneInterrupted?: () => void;
  /** Called when the user has muted or unmuted the microphone. The capture continues. */
  onMicrophoneMuted?: (isMuted: boolean) => void;
  /** Called when the browser has suspended the whole capture, and when the capture runs again. */
  onStandstill?: (standsStill: boolean) => void;
}

/** Opens a capture. If opening fails or the signal is aborted, the capture is cleaned up. */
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
