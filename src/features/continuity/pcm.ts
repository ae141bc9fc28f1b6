import type { RealtimeAudioFrame } from './audioFrame.ts';

type Frames = readonly RealtimeAudioFrame[];

const byteCountOf = (frames: Frames): number =>
  frames.reduce((bytes, { audio }) => bytes + audio.byteLength, 0);

/** Of mono samples of 16 bits. */
export const pcmBytesPerSecond = (sampleRate: number): number =>
  (sampleRate > 0 && Number.isFinite(sampleRate) ? Math.ceil(sampleRate) : 16_000) * 2;

/** Without a length: as much as a session remembers, so that it can send it again. */
export const pcmBytesForSeconds = (sampleRate: number, seconds = 125): number =>
  pcmBytesPerSecond(sampleRate) * Math.max(1, Math.ceil(seconds));

export const pcmBytesDurationMs = (bytes: number, sampleRate: number): number =>
  bytes > 0 ? (bytes * 1000) / pcmBytesPerSecond(sampleRate) : 0;

export const pcmFramesDurationMs = (frames: Frames, sampleRate: number): number =>
  pcmBytesDurationMs(byteCountOf(frames), sampleRate);

/** The place from which the frames before `end` hold at least so many bytes, or all that there are. */
export function placeBefore(frames: Frames, end: number, bytes: number): number {
  let place = end;
  for (let held = 0; place > 0 && held < bytes;) {
    place -= 1;
    held += frames[place]!.audio.byteLength;
  }
  return place;
}

const bytesOf = (ms: number, sampleRate: number): number =>
  (Math.max(0, ms) * pcmBytesPerSecond(sampleRate)) / 1000;

/** The newest frames, of at least so many milliseconds. */
export const pcmTailFrames = (
  frames: Frames,
  sampleRate: number,
  ms: number,
): RealtimeAudioFrame[] =>
  frames.slice(placeBefore(frames, frames.length, bytesOf(ms, sampleRate)));

/** What a new socket of a session sends: the frames after the marker, and some of the audio before it. */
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

/** What a session takes over from the one that it replaces. */
export function realtimeFramesForNewSession(
  frames: Frames,
  marker: bigint | undefined,
  expectedSequence?: bigint,
): RealtimeAudioFrame[] {
  const first = expectedSequence ?? (marker === undefined ? undefined : marker + 1n);
  return frames.filter(({ sequence }) => first === undefined || sequence >= first);
}

/** Where a frame that came late starts in the recording. */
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
