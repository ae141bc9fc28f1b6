import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { randomUuid } from '#base/random.ts';
import { create } from '#schema/runtime.ts';
import {
  type AttachRealtimeRecordingRequest,
  AttachRealtimeRecordingRequestSchema,
} from '#schema/vorlane/recording/v1/service_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { managedRecordingApi } from '../api.ts';
import { missingMs } from '../device/captureFrame.ts';
import type { ManagedRecordingContinuity } from '../managedRecording.ts';
import { isConflictError } from '../errors.ts';
import { liveBacklogLimitMs } from '../limits.ts';
import { receiveSnapshot, refreshSnapshot } from '../snapshots.ts';

/** Lets this device capture for a generation, unless a newer one is known. */
export function grant(recording: ManagedRecordingContinuity, generation: bigint): void {
  if (generation >= recording.generation) recording.keep({ generation });
}

/** The service lets this device send on its current connection. */
export function confirmTransport(recording: ManagedRecordingContinuity, generation: bigint): void {
  grant(recording, generation);
  recording.transportGeneration = generation;
  void recording.heartbeat.beat();
}

/** Has the service take this device as the one that captures. A recording that it does not know yet needs none of this. */
export const attach = singleFlight(
  (recording: ManagedRecordingContinuity): Promise<void> =>
    retry(
      () => attachOnce(recording),
      (failure, attempt) => (isConflictError(failure) && attempt < 2 ? 0 : undefined),
      recording.signal,
    ),
  (recording) => recording,
);

async function attachOnce(recording: ManagedRecordingContinuity): Promise<void> {
  recording.assertActive();
  const request = recording.kept.pendingAttach ?? (await newAttach(recording));
  if (!request) return;
  const { captureGrant, snapshot } = await send(recording, request);
  if (!captureGrant || !snapshot) throw new Error('Recording attachment receipt is missing');
  recording.keep({ pendingAttach: undefined });
  if (captureGrant.generation !== snapshot.generation)
    throw new Error('Recording attachment was superseded');
  grant(recording, captureGrant.generation);
  receiveSnapshot(recording, snapshot);
  // What was missed for longer comes with the upload.
  const isActive = recording.liveOnly && snapshot.state === RecordingState.ACTIVE;
  if (isActive && missingMs(recording) > liveBacklogLimitMs) recording.liveEdgeRequired = true;
}

async function newAttach(
  recording: ManagedRecordingContinuity,
): Promise<AttachRealtimeRecordingRequest | undefined> {
  try {
    const { stateRevision } = await refreshSnapshot(recording);
    const pendingAttach = create(AttachRealtimeRecordingRequestSchema, {
      recording: { recordingId: recording.id },
      operationId: randomUuid(),
      expectedStateRevision: stateRevision,
      captureToken: recording.kept.token,
    });
    recording.keep({ pendingAttach });
    return pendingAttach;
  } catch (failure) {
    const isUnknown = recording.generation === 0n && !recording.snapshot;
    if (isUnknown && isNotFoundError(failure)) return undefined;
    throw failure;
  }
}

async function send(
  recording: ManagedRecordingContinuity,
  request: AttachRealtimeRecordingRequest,
) {
  try {
    const answer = await managedRecordingApi.attachRealtimeRecording(request, recording.signal);
    recording.assertActive();
    return answer;
  } catch (failure) {
    recording.assertActive();
    // The recording has changed since it was read.
    if (isConflictError(failure)) recording.keep({ pendingAttach: undefined });
    throw failure;
  }
}
