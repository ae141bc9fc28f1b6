import type { TranscriptSpeaker } from '#schema/agent/summary/v1/speaker_pb.ts';
import { parseRunSpeaker } from '#models/speakers/map/runSpeaker.ts';

/** Joins all lines of one person, by the surest thing that is known of them. */
export function realtimeSpeakerKey(
  sessionId: string,
  speaker: TranscriptSpeaker | undefined,
): string | undefined {
  if (!speaker) return undefined;
  const { relation_id, subject, voiceprint_feature_id, speaker_id } = parseRunSpeaker(speaker);
  if (relation_id) return `relation:${relation_id}`;
  if (subject === 'self') return 'subject:self';
  if (voiceprint_feature_id) return `voiceprint:${voiceprint_feature_id}`;
  const [session, id] = [sessionId.trim(), speaker_id.trim()];
  if (!id) return undefined;
  return session ? `session:${session}:speaker:${id}` : `speaker:${id}`;
}
