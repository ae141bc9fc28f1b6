import { RealtimeFinalizationState } from '#schema/agent/summary/v1/run_pb.ts';
import { runIdOf } from '../collections.ts';
import { isDeviceLost } from '../realtime/recordingState.ts';
import type { Store } from '../store.ts';
import { transcriptSoFar } from '../summary/transcriptSoFar.ts';

/** Returns the state of a moment's recording on its device, or undefined if the moment was not recorded live. */
export function snapshotOf({ collections }: Store, uid: number, id: bigint | string) {
  const { sessionId = '' } = collections.runs.find(uid, runIdOf(id)) ?? {};
  return collections.recordings.find(uid, sessionId)?.snapshot;
}

/** Whether a device is still recording, or may continue the recording. */
export const isStillRecording = ({ collections }: Store, uid: number, id: bigint | string) =>
  collections.runs.find(uid, runIdOf(id))?.realtimeFinalization?.state ===
  RealtimeFinalizationState.RECEIVING;

/**
 * Whether the device has disappeared during the recording. It may come back later, with more sound than the service
 * has.
 */
export function hasLostDevice(store: Store, uid: number, id: bigint | string): boolean {
  const snapshot = snapshotOf(store, uid, id);
  return snapshot !== undefined && isDeviceLost(snapshot);
}

/** Whether the device has sound that it didn't send during the recording. */
export const lacksLiveAudio = (store: Store, uid: number, id: bigint | string): boolean =>
  snapshotOf(store, uid, id)?.watermarks?.fullRecordingRecoveryRequired ?? false;

/** Returns the transcript of a moment. If the recording device is lost, returns the lines that have arrived so far. */
export function transcriptToRead(store: Store, uid: number, id: bigint | string) {
  const filed = store.collections.transcripts.find(uid, id);
  if (filed || !hasLostDevice(store, uid, id)) return filed;
  const transcript = transcriptSoFar(store, uid, runIdOf(id));
  return transcript.segments.length > 0 ? transcript : undefined;
}
