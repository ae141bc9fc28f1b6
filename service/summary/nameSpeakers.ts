import type { RunSpeakerMap } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';

/** Returns a speaker from the speaker map. If the speaker was merged into another, returns the other speaker. */
export function speakerIn({ speakers, speakerAliases }: RunSpeakerMap, sourceSpeakerId?: string) {
  const alias = speakerAliases?.aliases.find((each) => each.sourceSpeakerId === sourceSpeakerId);
  const speakerId = alias?.canonicalSpeakerId ?? sourceSpeakerId;
  return speakers.find((each) => each.speakerId === speakerId);
}

/** Returns the lines with the current names of their speakers, which are in the speaker map. */
export const nameSpeakers = (segments: TranscriptSegment[], map: RunSpeakerMap) =>
  segments.map((segment) => {
    const sourceSpeakerId = segment.speaker?.sourceSpeakerId || segment.speaker?.speakerId;
    const knownSpeaker = speakerIn(map, sourceSpeakerId);
    return knownSpeaker
      ? { ...segment, speaker: { ...knownSpeaker, sourceSpeakerId: sourceSpeakerId! } }
      : segment;
  });
