import { create } from '#schema/runtime.ts';
import { RecordingWatermarksSchema } from '#schema/vorlane/recording/v1/audio_pb.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { GetRealtimeRecordingResponse } from '#schema/vorlane/recording/v1/service_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import { managedRecordingApi } from './api.ts';
import { hasEnded } from './lostRecording.ts';
import { type ManagedRecording } from './managedRecording.ts';

const larger = (one: bigint, other: bigint): bigint => (one > other ? one : other);

/**
 * Returns how far the service has processed the audio. A newer snapshot may contain an older position, so both are
 * compared.
 */
function furthestWatermarks(
  current: RealtimeRecordingSnapshot | undefined,
  received: RealtimeRecordingSnapshot,
) {
  const [before, after] = [current?.watermarks, received.watermarks];
  if (!before || !after) return after;
  const fallsBack =
    before.durableAudio?.segmentId === after.durableAudio?.segmentId &&
    (before.durableAudio?.sequence ?? 0n) > (after.durableAudio?.sequence ?? 0n);
  return create(RecordingWatermarksSchema, {
    ...after,
    durableAudio: fallsBack ? before.durableAudio : after.durableAudio,
    summaryAcceptedSequence: larger(before.summaryAcceptedSequence, after.summaryAcceptedSequence),
    summaryAppliedSequence: larger(before.summaryAppliedSequence, after.summaryAppliedSequence),
    fullRecordingRecoveryRequired:
      before.fullRecordingRecoveryRequired || after.fullRecordingRecoveryRequired,
  });
}

/** Applies a snapshot from the service. Returns false if it is outdated or belongs to another recording. */
export function receiveSnapshot(
  managed: ManagedRecording,
  received: RealtimeRecordingSnapshot,
): boolean {
  managed.assertActive();
  const before = managed.snapshot;
  if (received.recording?.recordingId !== managed.id) return false;
  if (received.generation < managed.generation) return false;
  if (before && received.stateRevision < before.stateRevision) return false;

  const snapshot = { ...received, watermarks: furthestWatermarks(before, received) };
  Object.assign(managed.kept, {
    snapshot,
    generation: snapshot.generation,
    captureRolloverSupported: snapshot.captureRolloverEnabled,
  });
  // Do this before the record is written, because that fails if the device is full.
  updateConnections(managed, snapshot);
  enterSegmentOfService(managed, snapshot);
  // If only the audio position has changed, don't write the record, because it is written regularly anyway.
  if (snapshot.stateRevision !== before?.stateRevision) managed.save();

  const durable = snapshot.watermarks?.durableAudio;
  if (durable) managed.sound.frames.prune(durable);
  for (const listener of managed.snapshotListeners) listener(snapshot);
  return true;
}

/** Continues the capture in the service's segment, unless this device has already skipped to a newer one. */
function enterSegmentOfService(
  managed: ManagedRecording,
  { audioSegment, watermarks }: RealtimeRecordingSnapshot,
): void {
  const { segment, pendingControl } = managed;
  if (!audioSegment || audioSegment.segmentId === segment.segmentId) return;
  const isAheadOfService =
    pendingControl?.action === RecordingControlAction.SKIP_TO_LIVE &&
    pendingControl.nextAudioSegment?.segmentId === segment.segmentId;
  if (isAheadOfService) return;
  // The service already has frames of this segment if the capture comes back to it after an unfinished skip.
  const durable = watermarks?.durableAudio;
  const hasFrames = durable?.segmentId === audioSegment.segmentId && durable.sequence > 0n;
  managed.sound.enterSegment(audioSegment, hasFrames ? durable : undefined);
  managed.kept.captureSealed = false;
}

/** Closes what a recording no longer needs after its end. Until then, a live-only recording sends heartbeats. */
function updateConnections(managed: ManagedRecording, snapshot: RealtimeRecordingSnapshot): void {
  if (hasEnded(snapshot)) {
    managed.closeRecoverySocket();
    managed.heartbeat.stop();
  } else if (snapshot.liveTranscriptionOnlyEnabled) managed.heartbeat.start();
}

/** Applies the service's answer about the current state of the recording. */
export function receiveState(
  managed: ManagedRecording,
  { snapshot, momentId, runId }: GetRealtimeRecordingResponse,
): RealtimeRecordingSnapshot {
  managed.assertActive();
  if (!snapshot) throw new Error('Recording state is missing');
  // Back up the moment's id at once. Without the id, the moment would look as if another device were recording it.
  if (momentId !== undefined && Number(momentId) !== managed.kept.momentId)
    managed.keep({ momentId: Number(momentId) });
  if (runId) managed.kept.runId = runId;
  managed.save();
  receiveSnapshot(managed, snapshot);
  return managed.snapshot ?? snapshot;
}

/** Reads the current state of the recording from the service. */
export async function refreshSnapshot(
  managed: ManagedRecording,
): Promise<RealtimeRecordingSnapshot> {
  managed.assertActive();
  const { id, signal } = managed;
  return receiveState(managed, await managedRecordingApi.getRealtimeRecording(id, {}, signal));
}
