import type { ServiceContext } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { recordingOf } from '../moments/playback.ts';

/** A stretch of a stored file in which a voice can be heard. */
export interface Sound {
  key: string;
  startMs: number;
  durationMs: number;
}

/** Returns an address for playing the sound. The end of the address tells players where to start and stop. */
export function withPreview({ addresses }: ServiceContext, { headers }: ApiRequest, sound: Sound) {
  const { url, expiresAt } = addresses.forReading(headers.host!, sound.key);
  const [start, end] = [sound.startMs, sound.startMs + sound.durationMs].map((ms) => ms / 1000);
  return {
    downloadUrl: `${url}#t=${start},${end}`,
    expiresAt,
    durationMs: BigInt(sound.durationMs),
  };
}

/** Returns the longest segment of the speaker in the transcript, with its sound and text. */
export async function speakerSound(
  context: ServiceContext,
  call: ApiRequest,
  momentId: string | bigint,
  speakerId: string,
) {
  const { collections } = context;
  const moment = collections.moments.get(call.uid, momentId);
  const { segments = [] } = collections.transcripts.find(call.uid, momentId) ?? {};
  const [longest] = segments
    .filter(({ speaker }) => speaker?.speakerId === speakerId)
    .sort((one, other) => Number(other.durationMs) - Number(one.durationMs));
  if (!longest)
    throw new HttpError(
      404,
      'VOICEPRINT_SPEAKER_NOT_FOUND',
      'No speaker in the moment has this id',
    );
  const recording = await recordingOf(context, call, moment);
  if (!recording)
    throw new HttpError(404, 'VOICEPRINT_SAMPLE_UNAVAILABLE', 'There is no recording');
  const sound = {
    key: recording.asset.uri,
    startMs: Number(longest.startMs),
    durationMs: Number(longest.durationMs),
  };
  return { sound, text: longest.text };
}
