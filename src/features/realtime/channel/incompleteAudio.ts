import { channel } from './channel.ts';

/**
 * Notes that some live audio is missing, so that the service doesn't use the live transcript for the whole recording.
 */
export function markAudioIncomplete(): void {
  channel.counters.isAudioIncomplete = true;
  try {
    channel.managed?.keepIfChanged({ audioIncomplete: true });
  } catch {
    // On a full device, this can't be stored. The user already sees an error, and the recording continues.
  }
}
