/*
 * Keeps the samples of voiceprints and finds or deletes their sound. A sample's message describes
 * it, while a separate table, keyed by sample id, says where its sound is: a stretch of a stored
 * file, or a speaker in a moment. takeSample fills both from any of three sources. Later,
 * soundOfSample and forgetSample need only the sample id, and tell the two kinds of entry apart by
 * whether they have a key.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { wavHeader } from '#base/wavHeader.ts';
import { create } from '#schema/runtime.ts';
import type { AssessVoiceprintEnrollmentSlotRequest } from '#schema/vorlane/voiceprint/v1/enrollment_pb.ts';
import type { RegisterVoiceprintRequest } from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import type { VoiceprintAudioSample } from '#schema/vorlane/voiceprint/v1/sample_source_pb.ts';
import {
  VoiceprintSampleSchema,
  VoiceprintSampleScene,
  VoiceprintSampleSource,
} from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { releaseFile } from '../upload/storedFile.ts';
import { type Sound, speakerSound } from './sounds.ts';

type Source = RegisterVoiceprintRequest['source'] | AssessVoiceprintEnrollmentSlotRequest['source'];

interface Speaker {
  momentId: string;
  speakerId: string;
}

/**
 * The length of a recording is worked out from this, so recorded audio must be 16-bit sound with
 * one channel.
 */
const bytesPerSample = 2;

/** Sound of each sample, by sample id: a part of a file, or the voice of a speaker in a moment. */
const soundsOf = ({ state }: ServiceContext) =>
  state.table<{ uid: number } & (Sound | Speaker)>('voice_sound');

export function keepSample(
  context: ServiceContext,
  uid: number,
  sound: Sound | Speaker,
  fields: MessageInitShape<typeof VoiceprintSampleSchema>,
) {
  const sampleId = `voice-sample-${context.state.nextId('voice_sample')}`;
  soundsOf(context).put(sampleId, { uid, ...sound });
  // The order of the fields matters: a scene in the given fields replaces OTHER, but the new
  // sampleId comes last so that it always matches the entry in the table.
  return create(VoiceprintSampleSchema, {
    scene: VoiceprintSampleScene.OTHER,
    createdAt: timestampNow(),
    ...fields,
    sampleId,
  });
}

async function storeRecorded(
  { objects, state }: ServiceContext,
  uid: number,
  { audio, sampleRate }: VoiceprintAudioSample,
): Promise<Sound> {
  // Dividing by a rate of 0 below would give a duration that isn't finite, and BigInt in
  // takeSample would throw on it.
  if (sampleRate <= 0)
    throw new HttpError(400, 'INVALID_ARGUMENT', 'The sample has no sample rate');
  // forgetSample knows recorded files by the start of this key, so the two must change together.
  const key = `${uid}/voices/${state.nextId('voice')}`;
  const header = wavHeader(audio.length, { sampleRate });
  await objects.put(key, 'audio/wav', Buffer.concat([header, audio]));
  // For example, 64,000 bytes at a rate of 16,000 are 32,000 samples, or 2000 ms. The header isn't
  // counted.
  const durationMs = Math.round((audio.length / bytesPerSample / sampleRate) * 1000);
  return { key, startMs: 0, durationMs };
}

/** Stores the sample that a request contains or refers to. */
export async function takeSample(
  context: ServiceContext,
  call: ApiRequest,
  source: Source,
  label: string,
) {
  const { uid } = call;
  switch (source.case) {
    case 'audioSample': {
      const sound = await storeRecorded(context, uid, source.value);
      return keepSample(context, uid, sound, {
        label,
        source: VoiceprintSampleSource.LIVE_RECORDING,
        scene: source.value.scene,
        durationMs: BigInt(sound.durationMs),
      });
    }
    case 'fromMoment': {
      // The id is kept as text because samplesOf looks entries up by a text id.
      const speaker = { ...source.value, momentId: String(source.value.momentId) };
      // This fails if the speaker or the recording can't be found. Otherwise only the duration is
      // used: the entry names the speaker, and soundOfSample looks for the sound again each time.
      const { sound } = await speakerSound(context, call, speaker.momentId, speaker.speakerId);
      return keepSample(context, uid, speaker, {
        label,
        source: VoiceprintSampleSource.MOMENT_SPEAKER,
        durationMs: BigInt(sound.durationMs),
      });
    }
    case 'fromAsset': {
      const { uri: key, durationSec } = context.collections.assets.get(uid, source.value.assetId);
      // Only the first segment is used. Without segments the sample is the whole file, so 12
      // seconds give 0n to 12000n. A segment from 1500 to 4000 gives a start of 1500 and a
      // duration of 2500.
      const [{ startMs, endMs } = { startMs: 0n, endMs: BigInt(durationSec * 1000) }] =
        source.value.segments;
      const sound = { key, startMs: Number(startMs), durationMs: Number(endMs - startMs) };
      return keepSample(context, uid, sound, {
        label,
        source: VoiceprintSampleSource.AUDIO_UPLOAD,
        durationMs: endMs - startMs,
      });
    }
    default:
      throw new HttpError(400, 'INVALID_ARGUMENT', 'The request has no source');
  }
}

export async function soundOfSample(context: ServiceContext, call: ApiRequest, sampleId: string) {
  const sound = soundsOf(context).get(sampleId);
  // A sample of another user gets the same answer as one that doesn't exist, so the reply doesn't
  // reveal which ids are in use.
  if (sound?.uid !== call.uid)
    throw new HttpError(404, 'VOICEPRINT_SAMPLE_NOT_FOUND', 'There is no such sample');
  if ('key' in sound) return sound;
  return (await speakerSound(context, call, sound.momentId, sound.speakerId)).sound;
}

/** Returns the ids of the samples that come from this speaker. */
export const samplesOf = (
  context: ServiceContext,
  uid: number,
  { momentId, speakerId }: Speaker,
): string[] =>
  soundsOf(context)
    .with('momentId', momentId)
    .filter(
      ([, sound]) => sound.uid === uid && 'speakerId' in sound && sound.speakerId === speakerId,
    )
    .map(([sampleId]) => sampleId);

/**
 * Deletes a sample, together with sound that was recorded or uploaded only for voiceprints. The recordings of moments
 * stay.
 */
export function forgetSample(context: ServiceContext, uid: number, sampleId: string) {
  const sounds = soundsOf(context);
  const sound = sounds.get(sampleId);
  // The entry goes first, or the search below would find the sample itself and the file would
  // never be deleted.
  sounds.delete(sampleId);
  if (!sound || !('key' in sound)) return;
  const { key } = sound;
  // Several samples can be stretches of one uploaded file, so the file stays until the last of
  // them is forgotten.
  if (sounds.of(uid).some((other) => 'key' in other && other.key === key)) return;
  if (key.startsWith(`${uid}/voices/`)) context.objects.delete(key);
  for (const { item } of context.collections.assets.with({ uri: key }))
    releaseFile(context, uid, item.id);
}
