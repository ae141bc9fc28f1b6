/** Of everything that records here: clear speech, and little to send. */
export const RECORDING_AUDIO_BITS_PER_SECOND = 64_000;

/** So much is sent at once while the recording goes on. Object stores refuse smaller parts. */
export const partSizeBytes = 5 * 1024 * 1024;

const usualSegment = 60_000;

/** Each segment begins with what a player needs, so that very short ones would be mostly that. */
export const segmentDuration = (wanted = usualSegment): number =>
  Number.isFinite(wanted) ? Math.min(300_000, Math.max(5000, wanted)) : usualSegment;

/** A page that records says so again and again. One that falls silent for this long is gone. */
export const captureLeaseMs = 120_000;
export const captureHeartbeatMs = 20_000;
