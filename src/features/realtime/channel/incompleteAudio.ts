import { channel } from './channel.ts';

/** The service will not take the live transcript for the whole recording. */
export function markAudioIncomplete(): void {
  channel.counters.isAudioIncomplete = true;
  try {
    channel.managed?.note({ audioIncomplete: true });
  } catch {
    // A full device notes nothing. The user reads that already, and the recording goes on.
  }
}
