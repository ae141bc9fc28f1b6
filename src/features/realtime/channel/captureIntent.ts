import { channel } from './channel.ts';

/** Remembers what the user has asked for until the service agrees, for the page after this one. None: it has agreed. */
export function rememberCaptureIntent(intent?: 'paused' | 'active'): void {
  try {
    channel.managed?.assertActive();
    channel.managed?.note({ captureIntent: intent });
  } catch {
    // The device is full, or another page has the recording. The microphone obeys all the same.
  }
}
