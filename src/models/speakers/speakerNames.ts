import { parseSpeakerMap, type SpeakerMap, type SpeakerMapMessage } from './map/speakerMap.ts';

/** In characters. */
export const longestSpeakerName = 128;

/** From speaker id to the name that is shown. */
export type SpeakerNameMap = ReadonlyMap<string, string>;

/** The names of a run's speakers. Who was merged into another speaker has that one's name. */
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

/** The current name of a speaker, found by whom the place first named, then by whom it names now. */
export const speakerNameOf = (
  { speakerId, sourceSpeakerId }: { speakerId: string; sourceSpeakerId?: string },
  names: SpeakerNameMap,
): string | undefined => names.get(sourceSpeakerId || speakerId) || names.get(speakerId);
