import { RealtimeFinalizationState } from '#schema/agent/summary/v1/run_pb.ts';
import { isDeviceLost } from '../realtime/recordingState.ts';
import type { Store } from '../store.ts';
import { transcriptSoFar } from '../summary/transcriptSoFar.ts';

function recordingOfRun({ collections }: Store, uid: number, runId: string) {
  const { sessionId = '' } = collections.runs.find(uid, runId) ?? {};
  return collections.recordings.find(uid, sessionId)?.snapshot;
}

/** Whether a device is still recording, or may continue the recording. */
export const isStillRecording = ({ collections }: Store, uid: number, runId: string) =>
  collections.runs.find(uid, runId)?.realtimeFinalization?.state ===
  RealtimeFinalizationState.RECEIVING;

/**
 * Whether the device has disappeared during the recording. It may come back later, with more sound than the service
 * has.
 */
export function hasLostDevice(store: Store, uid: number, runId: string): boolean {
  const snapshot = recordingOfRun(store, uid, runId);
  return snapshot !== undefined && isDeviceLost(snapshot);
}

/** Whether the device has sound that it didn't send during the recording. */
export const lacksLiveAudio = (store: Store, uid: number, runId: string): boolean =>
  recordingOfRun(store, uid, runId)?.watermarks?.fullRecordingRecoveryRequired ?? false;

/** Returns the transcript of a moment. If the recording device is lost, returns the lines that have arrived so far. */
export function transcriptToRead(store: Store, uid: number, id: bigint | string) {
  const filed = store.collections.transcripts.find(uid, id);
  const { summaryRunId } = store.collections.moments.find(uid, id)?.moment ?? {};
  if (filed || !summaryRunId || !hasLostDevice(store, uid, summaryRunId)) return filed;
  const transcript = transcriptSoFar(store, uid, summaryRunId);
  return transcript.segments.length > 0 ? transcript : undefined;
}
