/*
 * Removes a moment step by step: first what belongs to its broadcasts, playback and exports, then
 * the records of its run and the moment itself, and finally its files and the places that quote
 * it.
 */
import type { MomentDetailMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { forgetCited } from '../assistant/threads.ts';
import { runIdOf } from '../collections.ts';
import { broadcastsWith } from '../conferences/broadcastRecording.ts';
import { forgetQuotesOf } from '../conferences/conversations.ts';
import { forgetFilmed } from '../conferences/forgetBroadcast.ts';
import type { ServiceContext } from '../controller.ts';
import { forgetQuotes } from '../profile/quotes.ts';
import { deleteSummary } from '../summary/results.ts';
import { releaseFile } from '../upload/storedFile.ts';
import { forgetOpenUploads } from '../upload/uploads.ts';
import { forgetRecording } from './playback.ts';

/** Deletes a moment with its recording, transcript and summary, and everything that quotes it. */
export function deleteMoment(
  context: ServiceContext,
  uid: number,
  { moment, sources }: MomentDetailMessage,
) {
  const { state, collections, objects, runEvents, processor } = context;
  const { id } = moment!;
  const runId = runIdOf(id);
  // Looked up before anything is deleted, because the list is needed again for `forgetQuotesOf`
  // near the end.
  const broadcasts = broadcastsWith(context, id);
  forgetFilmed(context, broadcasts, id);
  forgetRecording(context, uid, id);
  objects.deleteFolder(`${uid}/exports/${id}/`);
  const run = collections.runs.find(uid, runId);
  // A moment may have no run. If there is one, it must be read before it is deleted below, since
  // only it gives the session id of the recording and open uploads.
  if (run) {
    deleteSummary(collections, uid, run);
    collections.recordings.delete(uid, run.sessionId);
    forgetOpenUploads(context, uid, run.sessionId);
    runEvents.delete(runId);
  }
  collections.speakerMaps.delete(uid, runId);
  collections.runs.delete(uid, runId);
  collections.transcripts.delete(uid, id);
  collections.moments.delete(uid, id);
  for (const { assetId } of sources) releaseFile(context, uid, assetId);
  forgetQuotes(state, uid, id);
  forgetCited(state, [String(id)]);
  forgetQuotesOf(context, broadcasts);
  // Listeners are called last, when the moment is no longer in the collection.
  for (const listener of processor.whenGone) listener(uid, id);
}
