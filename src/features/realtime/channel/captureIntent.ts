import { channel } from './channel.ts';

/**
 * Stores whether the user wants the recording paused or running, for the next page. Called without an intent when the
 * service has confirmed it.
 */
export function rememberCaptureIntent(intent?: 'paused' | 'active'): void {
  try {
    channel.managed?.assertActive();
    channel.managed?.note({ captureIntent: intent });
  } catch {
    // Nothing can be stored if the device is full or another page controls the recording. The microphone is paused or
    // resumed nevertheless.
  }
}
