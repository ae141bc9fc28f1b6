/** Bit rate of every recording. At this rate, speech is clear and the files are small. */
export const RECORDING_AUDIO_BITS_PER_SECOND = 64_000;

/**
 * Size of the parts that are uploaded during the recording. Object stores refuse smaller parts, except for the last
 * one.
 */
export const partSizeBytes = 5 * 1024 * 1024;

const usualSegmentMs = 60_000;

/**
 * Returns the duration of each segment, in milliseconds. Every segment begins with a file header, so very short
 * segments would consist mostly of headers.
 */
export const segmentDuration = (requestedMs = usualSegmentMs): number =>
  Number.isFinite(requestedMs) ? Math.min(300_000, Math.max(5000, requestedMs)) : usualSegmentMs;

/** A page that records renews its lease at every heartbeat. When a lease has expired, its page counts as closed. */
export const captureLeaseMs = 120_000;
export const captureHeartbeatMs = 20_000;
