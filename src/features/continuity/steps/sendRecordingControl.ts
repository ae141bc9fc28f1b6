/*
 * Sends a control and races four promises: the request, a poll of the recording's state, a timeout
 * and the caller's cancellation. The first to settle decides the result, and one shared abort
 * signal then stops the rest. An acceptance found in the state is returned in the form of a normal
 * response, so callers needn't tell them apart.
 */
import { abortableDelay } from '#base/abortable.ts';
import { create } from '#schema/runtime.ts';
import {
  type RecordingControl,
  RecordingControlAction,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type ControlRealtimeRecordingResponse,
  ControlRealtimeRecordingResponseSchema,
} from '#schema/vorlane/recording/v1/service_pb.ts';
import { managedRecordingApi } from '../api.ts';
import {
  isTransientControlError,
  RecordingControlWaitTimeout,
  type RecordingWaitStage,
} from '../errors.ts';
import { recordingAnswerWaitMs, snapshotPollMs } from '../limits.ts';

/**
 * Other actions have no entry, so a STOP that times out reports an undefined stage.
 */
const stages: Partial<Record<RecordingControlAction, RecordingWaitStage>> = {
  [RecordingControlAction.PAUSE]: 'pause',
  [RecordingControlAction.RESUME]: 'resume',
};

const cancelled = () => new DOMException('Recording control was cancelled', 'AbortError');

/**
 * Reads from the recording's state that the service has accepted the control. Returns undefined if it hasn't, or if the
 * request fails.
 */
async function readAcceptance(
  { operationId, phase, recording }: RecordingControl,
  signal: AbortSignal,
): Promise<ControlRealtimeRecordingResponse | undefined> {
  const id = recording!.recordingId;
  try {
    const { operation, snapshot } = await managedRecordingApi.getRealtimeRecording(
      id,
      { operationId, phase },
      signal,
    );
    // The phase must match too, because a pause keeps its operation ID from REQUEST to
    // CAPTURE_SEALED, and a receipt for the request must not confirm the seal.
    const isAccepted = operation?.operationId === operationId && operation.phase === phase;
    if (isAccepted && snapshot?.recording?.recordingId === id)
      return create(ControlRealtimeRecordingResponseSchema, { operation, snapshot });
  } catch {
    // The caller asks again, or reports the failure of the control itself.
  }
  return undefined;
}

async function pollAcceptance(
  control: RecordingControl,
  signal: AbortSignal,
): Promise<ControlRealtimeRecordingResponse> {
  // Failed reads, aborted ones included, come back as undefined, so an abort can end this loop
  // only through the delay.
  for (;;) {
    await abortableDelay(snapshotPollMs, signal);
    const accepted = await readAcceptance(control, signal);
    if (accepted) return accepted;
  }
}

/**
 * Sends a control. While the response is missing, or if it is lost, checks in the recording's state whether the service
 * has accepted the control.
 */
export async function sendRecordingControl(
  request: { control: RecordingControl; captureToken: string },
  signal?: AbortSignal,
): Promise<ControlRealtimeRecordingResponse> {
  // A signal that is already aborted fires no further event, so the listener below would miss it.
  if (signal?.aborted) throw cancelled();
  const { control } = request;
  const attempt = new AbortController();
  let lostResponse: unknown;

  const send = async () => {
    try {
      return await managedRecordingApi.controlRealtimeRecording(request, attempt.signal);
    } catch (failure) {
      if (!isTransientControlError(failure)) throw failure;
      // Stored before the read, so that a timeout during the read reports this failure rather than
      // a plain timeout.
      lostResponse = failure;
      const accepted = await readAcceptance(control, attempt.signal);
      if (accepted) return accepted;
      throw failure;
    }
  };
  const timeout = async () => {
    await abortableDelay(recordingAnswerWaitMs, attempt.signal);
    throw lostResponse ?? new RecordingControlWaitTimeout(stages[control.action]);
  };
  // Never resolves, and without a caller's signal it simply stays pending.
  const cancellation = new Promise<never>((_, reject) => {
    signal?.addEventListener('abort', () => reject(cancelled()), { signal: attempt.signal });
  });

  try {
    const acceptance = pollAcceptance(control, attempt.signal);
    // The race also handles the later rejections of the losers, which the abort below can cause.
    return await Promise.race([send(), acceptance, timeout(), cancellation]);
  } finally {
    attempt.abort();
  }
}
