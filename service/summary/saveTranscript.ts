/*
 * Stores a transcript together with its speaker map and notes both revisions on the run. The map
 * must be settled first, because it is used to name the speakers in the segments, and its revision
 * goes into both the transcript and the run.
 */
import { type Timestamp, timestampNow } from '@bufbuild/protobuf/wkt';
import { RunSpeakerMapSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import {
  MomentTranscriptSchema,
  type TranscriptSegment,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { type Collections, runIdOf } from '../collections.ts';
import { nameSpeakers } from './nameSpeakers.ts';

/** Stores the transcript of a moment. Also stores a speaker map, unless the run already has one. */
export function saveTranscript(
  { transcripts, speakerMaps, runs }: Collections,
  uid: number,
  momentId: bigint,
  segments: TranscriptSegment[],
  at: Timestamp = timestampNow(),
) {
  const runId = runIdOf(momentId);
  const speakers = segments.flatMap(({ speaker }) => speaker ?? []);
  // Keeps one entry for each speaker id, with the data seen last: A, B, A gives two speakers, A
  // before B.
  const byId = new Map(speakers.map((speaker) => [speaker.speakerId, speaker]));
  const first = { revision: 1n, speakers: [...byId.values()] };
  // A stored map takes precedence, and the speakers collected above are then ignored.
  const map =
    speakerMaps.find(uid, runId) ?? speakerMaps.put(uid, runId, create(RunSpeakerMapSchema, first));
  const transcript = create(MomentTranscriptSchema, {
    runId,
    momentId: String(momentId),
    segments: nameSpeakers(segments, map),
    revision: 1n,
    etag: '1',
    generatedAt: at,
    updatedAt: at,
    languages: [...new Set(segments.map(({ detectedLanguage }) => detectedLanguage))],
    speakerMapRevision: map.revision,
  });
  transcripts.put(uid, momentId, transcript);
  const run = runs.get(uid, runId);
  runs.put(uid, runId, { ...run, transcriptRevision: 1n, speakerMapRevision: map.revision });
}
