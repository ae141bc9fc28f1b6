import { channel } from './channel.ts';

/** Stores whether the user wants the recording paused or running, in case another page continues it. */
export function rememberCaptureIntent(intent: 'paused' | 'active' | undefined): void {
  try {
    channel.managed?.assertActive();
    channel.managed?.keepIfChanged({ captureIntent: intent });
  } catch {
    // Nothing can be stored if the device is full or another page controls the recording. The microphone is paused or
    // resumed nevertheless.
  }
}

/** Removes the stored intent. Called when the service has confirmed it, or will never do so. */
export const forgetCaptureIntent = (): void => rememberCaptureIntent(undefined);
