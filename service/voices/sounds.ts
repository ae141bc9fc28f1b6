import type { Asked, Ground } from '../ground/calls.ts';
import { Refusal } from '../ground/refusal.ts';
import { recordingOf } from '../moments/playback.ts';

/** A stretch of a stored file in which a voice is heard. */
export interface Sound {
  key: string;
  startMs: number;
  durationMs: number;
}

/** An address at which it can be played; players know what the end of it means. */
export function withPreview({ objects }: Ground, { headers }: Asked, sound: Sound) {
  const { url, expiresAt } = objects.address(headers.host!, sound.key);
  const [start, end] = [sound.startMs, sound.startMs + sound.durationMs].map((ms) => ms / 1000);
  return {
    downloadUrl: `${url}#t=${start},${end}`,
    expiresAt,
    durationMs: BigInt(sound.durationMs),
  };
}

/** The longest that a speaker says in one go, and the words of it. */
export async function speakerSound(
  ground: Ground,
  asked: Asked,
  momentId: string | bigint,
  speakerId: string,
) {
  const { shelves } = ground;
  const moment = shelves.moments.get(asked.uid, momentId);
  const { segments = [] } = shelves.transcripts.find(asked.uid, momentId) ?? {};
  const [longest] = segments
    .filter(({ speaker }) => speaker?.speakerId === speakerId)
    .sort((one, other) => Number(other.durationMs) - Number(one.durationMs));
  if (!longest) throw new Refusal(404, 'VOICEPRINT_SPEAKER_NOT_FOUND', 'Nobody of that id speaks');
  const recording = await recordingOf(ground, asked, moment);
  if (!recording) throw new Refusal(404, 'VOICEPRINT_SAMPLE_UNAVAILABLE', 'There is no recording');
  const sound = {
    key: recording.asset.uri,
    startMs: Number(longest.startMs),
    durationMs: Number(longest.durationMs),
  };
  return { sound, text: longest.text };
}
