/** Of everything that records here: clear speech, and little to send. */
export const RECORDING_AUDIO_BITS_PER_SECOND = 64_000;
