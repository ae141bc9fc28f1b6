/*
 * Turns the three ways a request can supply a voice into a kept sample, and finds the sound again
 * later. An upload or a fresh recording is kept as a stretch of a stored file, while a speaker in
 * a moment is kept as a pair of ids that is looked up at each playback. Both shapes share the
 * voice_sound table under the sample's id, together with the owner's uid, and the presence of a
 * key tells them apart.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import type { AssessVoiceprintEnrollmentSlotRequest } from '#schema/vorlane/voiceprint/v1/enrollment_pb.ts';
import type { RegisterVoiceprintRequest } from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import type { VoiceprintAudioSample } from '#schema/vorlane/voiceprint/v1/sample_source_pb.ts';
import {
  VoiceprintSampleSchema,
  VoiceprintSampleScene,
  VoiceprintSampleSource,
} from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import type { Asked, Ground } from '../ground/calls.ts';
import { Refusal } from '../ground/refusal.ts';
import { wavHeader } from '../upload/wav.ts';
import { type Sound, speakerSound } from './sounds.ts';

type Source = RegisterVoiceprintRequest['source'] | AssessVoiceprintEnrollmentSlotRequest['source'];

/** Somebody who speaks in a moment, whose recording may still be under way. */
interface Speaker {
  momentId: string;
  speakerId: string;
}

/**
 * Enters both the WAV header and the duration, so the two agree on how many bytes make one sample.
 */
const bytesPerSample = 2;

/** What is heard in each sample. */
const soundsOf = ({ state }: Ground) =>
  state.table<{ uid: number } & (Sound | Speaker)>('voice_sound');

export function keepSample(
  ground: Ground,
  uid: number,
  sound: Sound | Speaker,
  about: MessageInitShape<typeof VoiceprintSampleSchema>,
) {
  const sampleId = `voice-sample-${ground.state.nextId('voice_sample')}`;
  // The uid is stored beside the sound because sample ids carry no owner, and soundOfSample
  // compares it with the caller.
  soundsOf(ground).put(sampleId, { uid, ...sound });
  // The order of the spread matters: a scene in about replaces OTHER, but sampleId comes last, so
  // it always matches the key in the table.
  return create(VoiceprintSampleSchema, {
    scene: VoiceprintSampleScene.OTHER,
    createdAt: timestampNow(),
    ...about,
    sampleId,
  });
}

async function storeRecorded(
  { objects, state }: Ground,
  uid: number,
  { audio, sampleRate }: VoiceprintAudioSample,
): Promise<Sound> {
  const key = `${uid}/voices/${state.nextId('voice')}`;
  const header = wavHeader(sampleRate, bytesPerSample, audio.length);
  await objects.put(key, 'audio/wav', Buffer.concat([header, audio]));
  // For 48000 bytes at 16000 samples a second this gives 48000 / 2 / 16000 = 1.5 seconds, so 1500
  // ms.
  const durationMs = Math.round((audio.length / bytesPerSample / sampleRate) * 1000);
  return { key, startMs: 0, durationMs };
}

/** Keeps the sample that a request brings or points to. */
export async function takeSample(ground: Ground, asked: Asked, source: Source, label: string) {
  const { uid } = asked;
  switch (source.case) {
    case 'audioSample': {
      const sound = await storeRecorded(ground, uid, source.value);
      return keepSample(ground, uid, sound, {
        label,
        source: VoiceprintSampleSource.LIVE_RECORDING,
        scene: source.value.scene,
        durationMs: BigInt(sound.durationMs),
      });
    }
    case 'fromMoment': {
      const speaker = { ...source.value, momentId: String(source.value.momentId) };
      // Looked up now for the duration, and to refuse an unknown speaker or a missing recording
      // before anything is kept. The ids are what is stored, not this sound.
      const { sound } = await speakerSound(ground, asked, speaker.momentId, speaker.speakerId);
      return keepSample(ground, uid, speaker, {
        label,
        source: VoiceprintSampleSource.MOMENT_SPEAKER,
        durationMs: BigInt(sound.durationMs),
      });
    }
    case 'fromAsset': {
      const { uri: key, durationSec } = ground.shelves.assets.get(uid, source.value.assetId);
      // Only the first segment counts. Without one the whole asset is taken: 12 seconds become 0
      // to 12000 ms.
      const [{ startMs, endMs } = { startMs: 0n, endMs: BigInt(durationSec * 1000) }] =
        source.value.segments;
      const sound = { key, startMs: Number(startMs), durationMs: Number(endMs - startMs) };
      return keepSample(ground, uid, sound, {
        label,
        source: VoiceprintSampleSource.AUDIO_UPLOAD,
        durationMs: endMs - startMs,
      });
    }
    default:
      throw new Refusal(400, 'INVALID_ARGUMENT', 'The request has no source');
  }
}

export async function soundOfSample(ground: Ground, asked: Asked, sampleId: string) {
  const kept = soundsOf(ground).get(sampleId);
  // An unknown sample and another user's sample get the same answer, so the reply doesn't reveal
  // that an id exists.
  if (kept?.uid !== asked.uid)
    throw new Refusal(404, 'VOICEPRINT_SAMPLE_NOT_FOUND', 'There is no such sample');
  if ('key' in kept) return kept;
  return (await speakerSound(ground, asked, kept.momentId, kept.speakerId)).sound;
}

/** Only what was recorded for a voiceprint goes with it; a moment keeps its recording. */
export function forgetSample(ground: Ground, uid: number, sampleId: string) {
  const kept = soundsOf(ground).get(sampleId);
  // An uploaded asset also has a key, but its file belongs to the asset. The prefix matches the
  // keys that storeRecorded makes.
  if (kept && 'key' in kept && kept.key.startsWith(`${uid}/voices/`))
    ground.objects.delete(kept.key);
  soundsOf(ground).delete(sampleId);
}
