import { parseRunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import type { TranscriptSpeaker } from '#schema/agent/summary/v1/speaker_pb.ts';

/** Returns a key that all lines of one person share. Uses the most reliable information about the speaker. */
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
