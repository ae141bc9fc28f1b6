import { isOutOfReach } from '../realtime/recordingState.ts';
import type { Store } from '../store.ts';
import { transcriptSoFar } from '../summary/transcriptSoFar.ts';

function recordingOfRun({ collections }: Store, uid: number, runId: string) {
  const { sessionId = '' } = collections.runs.find(uid, runId) ?? {};
  return collections.recordings.find(uid, sessionId)?.snapshot;
}

/** Whether the device that records this was closed in the middle. It may come back, and hold more than was heard. */
export function hasLostDevice(store: Store, uid: number, runId: string): boolean {
  const snapshot = recordingOfRun(store, uid, runId);
  return snapshot !== undefined && isOutOfReach(snapshot);
}

/** Whether its device holds sound of this that was not heard live. */
export const isHalfHeard = (store: Store, uid: number, runId: string): boolean =>
  recordingOfRun(store, uid, runId)?.watermarks?.fullRecordingRecoveryRequired ?? false;

/** The transcript of a moment. Until a lost device comes back, what was heard of it stands in, which nobody can edit. */
export function transcriptToRead(store: Store, uid: number, id: bigint | string) {
  const filed = store.collections.transcripts.find(uid, id);
  const { summaryRunId } = store.collections.moments.find(uid, id)?.moment ?? {};
  if (filed || !summaryRunId || !hasLostDevice(store, uid, summaryRunId)) return filed;
  const heard = transcriptSoFar(store, uid, summaryRunId);
  return heard.segments.length > 0 ? heard : undefined;
}
