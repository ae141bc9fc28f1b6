import type { PersistedPcmFrame } from '#features/continuity/device/continuityDatabase.ts';
import { readPcmFrames } from '#features/continuity/device/pcmStore.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { encodePcmWav } from '#features/microphone/audio/wav.ts';
import { keyOfLiveAudio } from '#features/upload/copies/consent.ts';
import { keepFile } from '#features/upload/copies/keepFile.ts';
import { t } from '#i18n/texts.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';

/** The largest amount of sound that the header of a WAV file can describe, in bytes. */
const maxDataSize = 4_294_967_259;
/** How many frames are read from storage at once. They hold nearly two minutes of sound. */
const framesPerPage = 512;

interface Frame {
  startMs: number;
  sequence: bigint;
  sound: Blob;
}

/** Joins the frames in one blob, because browsers can keep a large blob on the disk instead of in memory. */
function framesOfPage(page: PersistedPcmFrame[]): Frame[] {
  const whole = new Blob(page.map(({ audio }) => audio));
  let end = 0;
  return page.map(({ recordingStartMs, sequence, audio }) => {
    const start = end;
    end += audio.byteLength;
    return {
      startMs: recordingStartMs,
      sequence: BigInt(sequence),
      sound: whole.slice(start, end),
    };
  });
}

async function readFrames(recordingId: string): Promise<Frame[]> {
  const frames: Frame[] = [];
  let afterSequence: bigint | undefined;
  while (true) {
    const page = await readPcmFrames(recordingId, { afterSequence, limit: framesPerPage });
    frames.push(...framesOfPage(page.filter(({ input }) => input.cursor !== undefined)));
    if (page.length < framesPerPage) break;
    afterSequence = BigInt(page.at(-1)!.sequence);
  }
  return frames.toSorted(
    (one, other) => one.startMs - other.startMs || Number(one.sequence - other.sequence),
  );
}

const isCount = (value: number): boolean => Number.isSafeInteger(value) && value >= 1;

/** Builds a WAV file from the live audio on this device, and stores the file. Returns false if this isn't possible. */
export async function rebuildWavFromContinuity(
  userId: number,
  managed: ManagedRecording,
): Promise<boolean> {
  await managed.sound.flush();
  const frames = await readFrames(managed.id);
  const { channels, sampleRate } = managed.segment;
  const dataSize = frames.reduce((size, { sound }) => size + sound.size, 0);
  if (!isCount(dataSize) || dataSize > maxDataSize) return false;
  if (!isCount(channels) || !isCount(sampleRate)) return false;
  const sampleSize = 2 * channels;
  if (frames.some(({ sound }) => sound.size === 0 || sound.size % sampleSize > 0)) return false;

  const { title, managedMomentOccurredAt, managedMomentTimeZone } = managed.kept.start ?? {};
  const occurredAt = timestampToIso(managedMomentOccurredAt);
  if (!occurredAt || !title) return false;
  const name = t('recordingRecovery.partialTitle', { title });
  const wav = encodePcmWav(
    frames.map(({ sound }) => sound),
    sampleRate,
    channels,
  );
  const { durable } = await keepFile({
    ownerId: userId,
    file: new File([wav], `${name}.wav`, { type: 'audio/wav' }),
    durationSec: dataSize / (sampleRate * sampleSize),
    fallbackMoment: {
      title: name,
      occurredAt,
      timeZone: managedMomentTimeZone || undefined,
      idempotencyKey: keyOfLiveAudio(managed.id),
    },
    localId: `pcm-${managed.id}`,
  });
  return durable;
}
