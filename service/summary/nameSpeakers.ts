import type { RunSpeakerMap } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';

/** The lines with their speakers as the map knows them; one who was merged into another bears the other's name. */
export const nameSpeakers = (
  segments: TranscriptSegment[],
  { speakers, speakerAliases }: RunSpeakerMap,
) =>
  segments.map((segment) => {
    const sourceSpeakerId = segment.speaker?.sourceSpeakerId || segment.speaker?.speakerId;
    const alias = speakerAliases?.aliases.find((each) => each.sourceSpeakerId === sourceSpeakerId);
    const speakerId = alias?.canonicalSpeakerId ?? sourceSpeakerId;
    const known = speakers.find((each) => each.speakerId === speakerId);
    return known
      ? { ...segment, speaker: { ...known, sourceSpeakerId: sourceSpeakerId! } }
      : segment;
  });
