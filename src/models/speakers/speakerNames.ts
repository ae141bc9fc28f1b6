import { parseSpeakerMap, type SpeakerMap, type SpeakerMapMessage } from './map/speakerMap.ts';

/** In characters. */
export const longestSpeakerName = 128;

/** The names to show, by speaker id. */
export type SpeakerNameMap = ReadonlyMap<string, string>;

/** Returns the names of a run's speakers. A merged speaker has the name of the speaker that remains. */
export function speakerNamesFromMap(map?: SpeakerMap | SpeakerMapMessage): SpeakerNameMap {
  const names = new Map<string, string>();
  if (!map) return names;
  const { speakers, aliases } = '$typeName' in map ? parseSpeakerMap(map) : map;
  for (const { speaker_id, display_name } of speakers) {
    if (speaker_id && display_name) names.set(speaker_id, display_name);
  }
  for (const { source_speaker_id, canonical_speaker_id } of aliases) {
    const name = names.get(canonical_speaker_id);
    if (name) names.set(source_speaker_id, name);
  }
  return names;
}

/**
 * Returns the current name of a speaker. If the speaker was merged with another speaker, the name of the original
 * speaker is preferred.
 */
export const speakerNameOf = (
  { speakerId, sourceSpeakerId }: { speakerId: string; sourceSpeakerId?: string },
  names: SpeakerNameMap,
): string | undefined => names.get(sourceSpeakerId || speakerId) || names.get(speakerId);
