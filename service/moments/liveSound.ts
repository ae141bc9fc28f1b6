import { wavHeader } from '#base/wavHeader.ts';
import type { RecordingAudioSegment } from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { ObjectStore } from '../core/objectStore.ts';

const bytesPerSample = 2;

const silence = Buffer.alloc(64 * 1024);

const folderOf = (uid: number, momentId: bigint) => `${uid}/live/${momentId}/`;

/** Stores the next sound of a running recording. Sound that is sent again is ignored. */
export function keepLiveSound(
  objects: ObjectStore,
  [uid, momentId]: [uid: number, momentId: bigint],
  { mediaStartMs, sampleRate }: RecordingAudioSegment,
  sequence: bigint,
  sound: Uint8Array,
) {
  const key = `${folderOf(uid, momentId)}${mediaStartMs} ${sampleRate}`;
  objects.append(key, 'audio/pcm', Number(sequence), sound);
}

/** Returns the uninterrupted parts of the live sound, each with its offset in the file of the whole recording. */
function continuousParts(objects: ObjectStore, uid: number, momentId: bigint) {
  const folder = folderOf(uid, momentId);
  return objects
    .list(folder)
    .map(({ key, size }) => {
      const [startMs = 0, sampleRate = 0] = key.slice(folder.length).split(' ').map(Number);
      const start = Math.round((startMs * sampleRate) / 1000) * bytesPerSample;
      return { key, size, start, sampleRate };
    })
    .sort((one, other) => one.start - other.start);
}

/** Returns the length of a moment's live sound, including gaps. */
export function liveSeconds(objects: ObjectStore, uid: number, momentId: bigint) {
  const last = continuousParts(objects, uid, momentId).at(-1);
  return last ? (last.start + last.size) / bytesPerSample / last.sampleRate : 0;
}

/** Returns the length of a moment's live sound without gaps. */
export const liveSecondsWithoutGaps = (objects: ObjectStore, uid: number, momentId: bigint) =>
  continuousParts(objects, uid, momentId).reduce(
    (sum, { size, sampleRate }) => sum + size / bytesPerSample / sampleRate,
    0,
  );

export interface SoundTime {
  startMs: number;
  endMs: number;
}

/** Returns the start and end of each uninterrupted part of the live sound. */
export const liveSoundTimes = (objects: ObjectStore, uid: number, momentId: bigint): SoundTime[] =>
  continuousParts(objects, uid, momentId).map(({ start, size, sampleRate }) => {
    const [startMs, endMs] = [start, start + size].map(
      (offset) => (offset / bytesPerSample / sampleRate) * 1000,
    );
    return { startMs: startMs!, endMs: endMs! };
  });

/**
 * Yields the live sound as a WAV file. Gaps are filled with silence, so that the times of the transcript stay correct.
 */
export async function* liveSoundFile(objects: ObjectStore, uid: number, momentId: bigint) {
  const parts = continuousParts(objects, uid, momentId);
  const length = parts.reduce((end, { start, size }) => Math.max(end, start) + size, 0);
  yield wavHeader(length, { sampleRate: parts[0]!.sampleRate });
  let end = 0;
  for (const { key, start, size } of parts) {
    for (; end < start; end += Math.min(silence.length, start - end))
      yield silence.subarray(0, start - end);
    yield* objects.stream(key);
    end += size;
  }
}

export const forgetLiveSound = (objects: ObjectStore, uid: number, momentId: bigint) =>
  objects.deleteFolder(folderOf(uid, momentId));
