/*
 * Raises the revision of a speaker map by one and writes the same number into the event, the
 * transcript and the run, so that all of them can be matched with the map.
 */
import type { RunSpeakerMap } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { momentIdOf } from './collections.ts';
import type { Store } from './store.ts';
import { nameSpeakers } from './summary/nameSpeakers.ts';

/**
 * Changes the speakers of a run and its transcript, and sends the change to clients that follow the run. Returns the
 * run.
 */
export function changeSpeakerMap(
  { collections, runEvents }: Store,
  uid: number,
  runId: string,
  change: Pick<RunSpeakerMap, 'speakers' | 'confirmedSpeakerIds' | 'speakerAliases'>,
) {
  const current = collections.speakerMaps.get(uid, runId);
  const speakerMapRevision = current.revision + 1n;
  // The order of the spreads matters: the change wins over the current map, and the new revision
  // over both. Revision 4n becomes 5n.
  const map = { ...current, ...change, revision: speakerMapRevision };
  collections.speakerMaps.put(uid, runId, map);
  const value = { ...map, $typeName: undefined, speakerMapRevision };
  runEvents.add(uid, runId, { case: 'speakerMapUpdated', value });
  const transcript = collections.transcripts.find(uid, momentIdOf(runId));
  // A run may have no transcript; its map and revision change all the same.
  if (transcript) {
    const segments = nameSpeakers(transcript.segments, map);
    const changed = { ...transcript, segments, speakerMapRevision };
    collections.transcripts.put(uid, transcript.momentId, changed);
  }
  return collections.runs.put(uid, runId, {
    ...collections.runs.get(uid, runId),
    speakerMapRevision,
  });
}
