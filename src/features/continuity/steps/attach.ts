import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { create } from '#schema/runtime.ts';
import {
  type AttachRealtimeRecordingRequest,
  AttachRealtimeRecordingRequestSchema,
} from '#schema/vorlane/recording/v1/service_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { managedRecordingApi } from '../api.ts';
import { missingMs } from '../device/captureFrame.ts';
import { isConflictError } from '../errors.ts';
import { liveBacklogLimitMs } from '../limits.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { receiveSnapshot, refreshSnapshot } from '../snapshots.ts';

/** Stores the generation in which this device may capture, unless a newer one is known. */
export function grant(managed: ManagedRecording, generation: bigint): void {
  if (generation >= managed.generation) managed.keep({ generation });
}

/** Notes that the service accepts audio of this generation on the current connection. */
export function confirmTransport(managed: ManagedRecording, generation: bigint): void {
  grant(managed, generation);
  managed.transportGeneration = generation;
  void managed.heartbeat.beat();
}

/**
 * Registers this page at the service as the one that captures the recording. Does nothing if the service doesn't know
 * the recording yet.
 */
export const attach = singleFlight(
  (managed: ManagedRecording): Promise<void> =>
    retry(
      () => attachOnce(managed),
      (failure, attempt) => (isConflictError(failure) && attempt < 2 ? 0 : undefined),
      managed.signal,
    ),
  (managed) => managed,
);

async function attachOnce(managed: ManagedRecording): Promise<void> {
  managed.assertActive();
  const request = managed.kept.pendingAttach ?? (await newAttach(managed));
  if (!request) return;
  const { captureGrant, snapshot } = await send(managed, request);
  if (!captureGrant || !snapshot) throw new Error('Recording attachment receipt is missing');
  managed.keep({ pendingAttach: undefined });
  if (captureGrant.generation !== snapshot.generation)
    throw new Error('Recording attachment was superseded');
  grant(managed, captureGrant.generation);
  receiveSnapshot(managed, snapshot);
  // If too much audio is missing, don't send it live. The upload delivers it later.
  const isActive = managed.liveOnly && snapshot.state === RecordingState.ACTIVE;
  if (isActive && missingMs(managed) > liveBacklogLimitMs) managed.liveEdgeRequired = true;
}

async function newAttach(
  managed: ManagedRecording,
): Promise<AttachRealtimeRecordingRequest | undefined> {
  try {
    const { stateRevision } = await refreshSnapshot(managed);
    const pendingAttach = create(AttachRealtimeRecordingRequestSchema, {
      recording: { recordingId: managed.id },
      operationId: randomUuid(),
      expectedStateRevision: stateRevision,
      captureToken: managed.kept.token,
    });
    managed.keep({ pendingAttach });
    return pendingAttach;
  } catch (failure) {
    const isUnknown = managed.generation === 0n && !managed.snapshot;
    if (isUnknown && isNotFoundError(failure)) return undefined;
    throw failure;
  }
}

async function send(managed: ManagedRecording, request: AttachRealtimeRecordingRequest) {
  try {
    const answer = await managedRecordingApi.attachRealtimeRecording(request, managed.signal);
    managed.assertActive();
    return answer;
  } catch (failure) {
    managed.assertActive();
    // The recording has changed since its state was read, so the next attempt needs a new request.
    if (isConflictError(failure)) managed.keep({ pendingAttach: undefined });
    throw failure;
  }
}
