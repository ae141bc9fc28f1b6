import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';

/** The map after the user has said who a speaker is. */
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
