/*
 * Prepares and completes the stored data of a sample talk's broadcast. Opening a recording creates
 * the run and returns a single stretch, which the caller stores under the broadcast's id. Saving
 * the results later reads that recording back, because its first stretch holds the ids under which
 * the transcript and the minutes are stored.
 */
import { type Timestamp, timestampNow } from '@bufbuild/protobuf/wkt';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { create } from '#schema/runtime.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import { documentIdOf, runIdOf } from '../collections.ts';
import type { Talk } from '../sample/conferences/talk.ts';
import { keepReplay } from '../sample/conferences/talkFiles.ts';
import { bindingsOf, minutesOf, segmentsOf } from '../sample/conferences/talkTexts.ts';
import type { Store } from '../store.ts';
import { saveSummary } from '../summary/results.ts';
import { saveTranscript } from '../summary/saveTranscript.ts';
import { putRecording, broadcastRecordingOf } from './broadcastRecording.ts';

/** Creates a run for a sample talk, and returns the recording for the talk's broadcast. */
export function openRecording(
  { collections, state }: Store,
  uid: number,
  talk: Talk,
  at: Timestamp = timestampNow(),
) {
  // The run id and the document id are both derived from this one moment id, so the three stay
  // linked.
  const momentId = String(state.nextId('moment'));
  const runId = runIdOf(momentId);
  const run = { runId, documentId: documentIdOf(momentId), startedAt: at, createdAt: at };
  collections.runs.put(uid, runId, create(RunSchema, run));
  return {
    stretches: [{ uid, runId, momentId }],
    bindings: bindingsOf(talk),
    replay: {},
    knowledge: talk.knowledge,
  };
}

/** Stores the transcript, minutes and replay of a sample talk that has ended. */
export async function saveBroadcastResults(
  store: Store,
  uid: number,
  broadcast: ConferenceBroadcast,
  talk: Talk,
  at?: Timestamp,
) {
  const recording = broadcastRecordingOf(store, broadcast)!;
  const replay = await keepReplay(store, talk);
  // The service may have closed during the wait above. Nothing below waits, so one check is
  // enough.
  if (store.state.isClosed) return;
  const { momentId, runId } = recording.stretches[0]!;
  const segments = segmentsOf(talk, runId);
  saveTranscript(store.collections, uid, BigInt(momentId), segments, at);
  // The first entry is the summary itself, and the others are its translations.
  const [summary, ...translations] = minutesOf(talk, segments);
  saveSummary(store.collections, uid, runId, summary!, at, translations);
  putRecording(store, broadcast.broadcastId, { ...recording, replay });
  // Set this flag last. When the service starts, it resumes sample talks without it, so a talk
  // interrupted before this line gets its results then.
  store.collections.broadcasts.put(uid, broadcast.broadcastId, { ...broadcast, hasMinutes: true });
}
