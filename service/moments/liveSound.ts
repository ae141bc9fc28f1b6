import type { RecordingAudioSegment } from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { ObjectStore } from '../core/objectStore.ts';
import { wavHeader } from '#base/wavHeader.ts';

const bytesPerSample = 2;

const silence = Buffer.alloc(64 * 1024);

const folderOf = (uid: number, momentId: bigint) => `${uid}/live/${momentId}/`;

/** Keeps the next sound of a recording that is still made. What comes again is kept once. */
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

/** The stretches that were heard, each with the place in the file where it begins. */
function stretchesOf(objects: ObjectStore, uid: number, momentId: bigint) {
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

/** How long the live sound of a moment lasts, with the gaps in it. */
export function liveSeconds(objects: ObjectStore, uid: number, momentId: bigint) {
  const last = stretchesOf(objects, uid, momentId).at(-1);
  return last ? (last.start + last.size) / bytesPerSample / last.sampleRate : 0;
}

/** How long the live sound of a moment lasts without the gaps. */
export const heardSeconds = (objects: ObjectStore, uid: number, momentId: bigint) =>
  stretchesOf(objects, uid, momentId).reduce(
    (sum, { size, sampleRate }) => sum + size / bytesPerSample / sampleRate,
    0,
  );

/** The times of a recording that were heard live, in milliseconds. */
export const heardTimes = (objects: ObjectStore, uid: number, momentId: bigint) =>
  stretchesOf(objects, uid, momentId).map(({ start, size, sampleRate }) => {
    const [startMs, endMs] = [start, start + size].map(
      (place) => (place / bytesPerSample / sampleRate) * 1000,
    );
    return { startMs: startMs!, endMs: endMs! };
  });

/** The live sound as a file, silent where something is missing: times stay what they were. */
export async function* liveSoundFile(objects: ObjectStore, uid: number, momentId: bigint) {
  const stretches = stretchesOf(objects, uid, momentId);
  const length = stretches.reduce((end, { start, size }) => Math.max(end, start) + size, 0);
  yield wavHeader(length, { sampleRate: stretches[0]!.sampleRate });
  let end = 0;
  for (const { key, start, size } of stretches) {
    for (; end < start; end += Math.min(silence.length, start - end))
      yield silence.subarray(0, start - end);
    yield* objects.stream(key);
    end += size;
  }
}

export const forgetLiveSound = (objects: ObjectStore, uid: number, momentId: bigint) =>
  objects.deleteFolder(folderOf(uid, momentId));
