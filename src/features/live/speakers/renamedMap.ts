import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';

/** Returns the map with this speaker, marked as confirmed by the user. */
export function withConfirmedSpeaker(map: SpeakerMap, speaker: RunSpeaker): SpeakerMap {
  const { speaker_id: id } = speaker;
  const isListed = map.speakers.some(({ speaker_id }) => speaker_id === id);
  return {
    ...map,
    speakers: isListed
      ? map.speakers.map((each) => (each.speaker_id === id ? speaker : each))
      : [...map.speakers, speaker],
    confirmed_speaker_ids: [...new Set([...map.confirmed_speaker_ids, id])],
  };
}
