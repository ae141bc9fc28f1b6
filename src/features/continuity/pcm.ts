import type { RealtimeAudioFrame } from './audioFrame.ts';

type Frames = readonly RealtimeAudioFrame[];

const byteCountOf = (frames: Frames): number =>
  frames.reduce((bytes, { audio }) => bytes + audio.byteLength, 0);

/** Returns the size of one second of sound, in mono samples of 16 bits. */
export const pcmBytesPerSecond = (sampleRate: number): number =>
  (sampleRate > 0 && Number.isFinite(sampleRate) ? Math.ceil(sampleRate) : 16_000) * 2;

/** Returns the size of `seconds` seconds of sound. The default is the amount that a session keeps in memory. */
export const pcmBytesForSeconds = (sampleRate: number, seconds = 125): number =>
  pcmBytesPerSecond(sampleRate) * Math.max(1, Math.ceil(seconds));

export const pcmBytesDurationMs = (bytes: number, sampleRate: number): number =>
  bytes > 0 ? (bytes * 1000) / pcmBytesPerSecond(sampleRate) : 0;

export const pcmFramesDurationMs = (frames: Frames, sampleRate: number): number =>
  pcmBytesDurationMs(byteCountOf(frames), sampleRate);

/** Returns where to begin, so that the frames up to `end` have at least `bytes` bytes. Returns 0 if there are fewer. */
export function placeBefore(frames: Frames, end: number, bytes: number): number {
  let firstKept = end;
  for (let keptBytes = 0; firstKept > 0 && keptBytes < bytes;) {
    firstKept -= 1;
    keptBytes += frames[firstKept]!.audio.byteLength;
  }
  return firstKept;
}

const bytesOf = (ms: number, sampleRate: number): number =>
  (Math.max(0, ms) * pcmBytesPerSecond(sampleRate)) / 1000;

/** Returns the newest frames, which together last at least this long. */
export const pcmTailFrames = (
  frames: Frames,
  sampleRate: number,
  ms: number,
): RealtimeAudioFrame[] =>
  frames.slice(placeBefore(frames, frames.length, bytesOf(ms, sampleRate)));

/** Returns the frames that a new socket has to send: those after `marker`, and some earlier frames as an overlap. */
export function framesFromResendPoint(
  frames: Frames,
  marker: bigint,
  sampleRate: number,
  overlapMs: number,
): RealtimeAudioFrame[] {
  const after = frames.findIndex(({ sequence }) => sequence > marker);
  const end = after < 0 ? frames.length : after;
  return frames.slice(placeBefore(frames, end, bytesOf(overlapMs, sampleRate)));
}

/** Returns the frames for a new session, beginning with `expectedSequence` or else after `marker`. */
export function realtimeFramesForNewSession(
  frames: Frames,
  marker: bigint | undefined,
  expectedSequence?: bigint,
): RealtimeAudioFrame[] {
  const first = expectedSequence ?? (marker === undefined ? undefined : marker + 1n);
  return frames.filter(({ sequence }) => first === undefined || sequence >= first);
}

/** Returns where a frame that was delivered late starts in the recording. */
export const realtimeRecordingFrameStartMs = (
  elapsedMs: number,
  lagMs: number,
  bytes: number,
  sampleRate: number,
): number =>
  Math.max(
    0,
    Math.round(Math.max(0, elapsedMs - Math.max(0, lagMs)) - pcmBytesDurationMs(bytes, sampleRate)),
  );
