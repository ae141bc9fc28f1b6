import type { RunSpeakerMap } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';

/** A speaker as the map knows them; one who was merged into another is the other. */
export function speakerIn({ speakers, speakerAliases }: RunSpeakerMap, sourceSpeakerId?: string) {
  const alias = speakerAliases?.aliases.find((each) => each.sourceSpeakerId === sourceSpeakerId);
  const speakerId = alias?.canonicalSpeakerId ?? sourceSpeakerId;
  return speakers.find((each) => each.speakerId === speakerId);
}

/** The lines with their speakers as the map knows them. */
export const nameSpeakers = (segments: TranscriptSegment[], map: RunSpeakerMap) =>
  segments.map((segment) => {
    const sourceSpeakerId = segment.speaker?.sourceSpeakerId || segment.speaker?.speakerId;
    const known = speakerIn(map, sourceSpeakerId);
    return known
      ? { ...segment, speaker: { ...known, sourceSpeakerId: sourceSpeakerId! } }
      : segment;
  });
