import { MomentTranscriptSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import type { Store } from '../store.ts';
import { nameSpeakers } from './nameSpeakers.ts';
import { linesIn } from './runEvents.ts';

/** Returns the transcript of a run up to now, or up to one of its events, with the current names of the speakers. */
export function transcriptSoFar(
  { collections, runEvents }: Store,
  uid: number,
  runId: string,
  until = Infinity,
) {
  const map = collections.speakerMaps.get(uid, runId);
  const { events } = runEvents.of(runId);
  const lines = linesIn(events.filter(({ sequence }) => sequence <= until));
  return create(MomentTranscriptSchema, {
    runId,
    segments: nameSpeakers(lines, map),
    speakerMapRevision: map.revision,
  });
}
