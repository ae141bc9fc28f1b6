import type { Copy } from './copy.ts';

/**
 * Prefixes of the idempotency key of a moment that may only be created after the user has agreed. Don't change them,
 * because stored recordings have them, and earlier versions of the client read them.
 */
const liveAudioPrefix = 'orphaned-pcm:';
const recordingPrefix = 'orphaned-recording:';

/** Returns the key for a moment that may only be created after the user has agreed. */
export const keyThatAsksFirst = (key: string): string => recordingPrefix + key;

/** Returns the key for the moment of a file that was made of a recording's live audio. The user must agree, too. */
export const keyOfLiveAudio = (recordingId: string): string => liveAudioPrefix + recordingId;

/** Returns the id of the recording from whose live audio the file was made. Undefined for all other files. */
export const recordingOfLiveAudio = (key?: string): string | undefined =>
  key?.startsWith(liveAudioPrefix) ? key.slice(liveAudioPrefix.length) : undefined;

/** Whether the user must agree before a moment is created with this key. */
export const asksFirst = (key = ''): boolean =>
  key.startsWith(liveAudioPrefix) || key.startsWith(recordingPrefix);

/** Whether the user must agree to a new moment before the recording is uploaded. */
export const needsConsent = ({ newMomentConfirmed, target }: Copy): boolean =>
  !newMomentConfirmed &&
  target?.momentId === undefined &&
  asksFirst(target?.fallback?.idempotencyKey);
