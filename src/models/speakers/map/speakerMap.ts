import type { GetRunBundleResponse } from '#schema/agent/summary/v1/run_bundle_pb.ts';
import type { RunSpeakerMapUpdate } from '#schema/agent/summary/v1/run_events_pb.ts';
import type { RunSpeakerMap } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import type { RecordingSpeakerMap } from '#schema/vorlane/recording/v1/speaker_map_pb.ts';
import { parseRunSpeaker, type RunSpeaker } from './runSpeaker.ts';

/** The speakers of a run. */
export interface SpeakerMap {
  /** A decimal number that increases with every change. */
  revision: string;
  speakers: RunSpeaker[];
  confirmed_speaker_ids: string[];
  /** Merged speakers. `source_speaker_id` is the same person as `canonical_speaker_id`. */
  aliases: { source_speaker_id: string; canonical_speaker_id: string }[];
  /** Speakers that must not be merged. */
  distinct_speakers: { first_speaker_id: string; second_speaker_id: string }[];
  /** The revision of the run's summary, as a decimal number. Only set if the map was loaded together with its run. */
  document_revision?: string;
}

/** A speaker map from a response or from an event. */
export type SpeakerMapMessage = RunSpeakerMap | RunSpeakerMapUpdate | RecordingSpeakerMap;

export const parseSpeakerMap = (map: SpeakerMapMessage): SpeakerMap => ({
  revision: String('revision' in map ? map.revision : map.speakerMapRevision),
  speakers: map.speakers.map(parseRunSpeaker),
  confirmed_speaker_ids: [...map.confirmedSpeakerIds],
  aliases: (map.speakerAliases?.aliases ?? []).map((alias) => ({
    source_speaker_id: alias.sourceSpeakerId,
    canonical_speaker_id: alias.canonicalSpeakerId,
  })),
  distinct_speakers: (map.speakerAliases?.distinctSpeakers ?? []).map((pair) => ({
    first_speaker_id: pair.firstSpeakerId,
    second_speaker_id: pair.secondSpeakerId,
  })),
});

export function parseRunBundleSpeakerMap({ run, speakerMap }: GetRunBundleResponse): SpeakerMap {
  if (!speakerMap) throw new Error('Speaker map is unavailable');
  return { ...parseSpeakerMap(speakerMap), document_revision: run && String(run.documentRevision) };
}
