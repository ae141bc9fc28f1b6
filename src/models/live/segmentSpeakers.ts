import { parseRunSpeaker, type RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { TranscriptSpeaker } from '#schema/agent/summary/v1/speaker_pb.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';

type SpeakerFields = Pick<
  LiveTranscriptSegment,
  | 'speaker_id'
  | 'source_speaker_id'
  | 'speaker_scope_id'
  | 'voiceprint_feature_id'
  | 'speaker_identity'
>;

/** Returns the speaker fields of a new line. */
export function segmentSpeakerFields(speaker?: TranscriptSpeaker, runId?: string): SpeakerFields {
  if (!speaker) return {};
  const speaker_identity = parseRunSpeaker(speaker);
  return {
    speaker_id: speaker.speakerId || undefined,
    source_speaker_id: speaker.sourceSpeakerId || speaker.speakerId || undefined,
    speaker_scope_id: runId || undefined,
    voiceprint_feature_id: speaker_identity.voiceprint_feature_id,
    speaker_identity,
  };
}

/**
 * Returns the id of a line's speaker, or of the speaker with whom this speaker was merged. Undefined for a line of
 * another run or without a speaker.
 */
function canonicalIdOf(
  segment: LiveTranscriptSegment,
  { aliases }: SpeakerMap,
  runId: string,
): string | undefined {
  const { speaker_scope_id = runId, source_speaker_id, speaker_id } = segment;
  const id = source_speaker_id || speaker_id;
  if (speaker_scope_id !== runId || !id) return undefined;
  return aliases.find((alias) => alias.source_speaker_id === id)?.canonical_speaker_id ?? id;
}

/** Returns the name of the speaker in a line, or undefined if the line only repeats an id of the speaker. */
function ownName({ speaker, source_speaker_id, speaker_id }: LiveTranscriptSegment) {
  const isBareId = [source_speaker_id, speaker_id].some(
    (id) => id && speakerLabel(id) === speakerLabel(speaker),
  );
  return isBareId ? undefined : speaker;
}

/** Assigns a line to its speaker in the map, so that all lines of a person look the same. */
export function projectSegmentSpeaker(
  segment: LiveTranscriptSegment,
  map: SpeakerMap,
  runId: string,
): LiveTranscriptSegment {
  const id = canonicalIdOf(segment, map, runId);
  const speaker = map.speakers.find(({ speaker_id }) => speaker_id === id);
  if (!id || !speaker) return segment;
  return {
    ...segment,
    source_speaker_id: segment.source_speaker_id || segment.speaker_id,
    speaker_id: id,
    speaker_scope_id: runId,
    speaker_key: `run:${runId}:speaker:${id}`,
    speaker: ownName(segment) || id,
    ...(map.confirmed_speaker_ids.includes(id) && {
      speaker: speaker.display_name || id,
      speaker_subject: speaker.subject,
      voiceprint_feature_id: speaker.voiceprint_feature_id,
    }),
  };
}

export const projectSegmentSpeakers = (
  segments: readonly LiveTranscriptSegment[],
  map: SpeakerMap,
  runId: string,
): LiveTranscriptSegment[] => segments.map((segment) => projectSegmentSpeaker(segment, map, runId));

/**
 * Returns the speaker that the user can correct at a line. Returns undefined while the line is still being recognised.
 */
export function speakerOfSegment(
  segment: LiveTranscriptSegment,
  map: SpeakerMap,
  runId: string,
): RunSpeaker | undefined {
  const id = segment.partial ? undefined : canonicalIdOf(segment, map, runId);
  if (!id) return undefined;
  const { speaker_identity: identity } = segment;
  return (
    map.speakers.find(({ speaker_id }) => speaker_id === id) ?? {
      ...identity,
      speaker_id: id,
      display_name: speakerLabel(segment.speaker) || speakerLabel(identity?.display_name),
      subject: identity?.subject ?? segment.speaker_subject ?? 'unspecified',
      voiceprint_feature_id: identity?.voiceprint_feature_id ?? segment.voiceprint_feature_id,
    }
  );
}
