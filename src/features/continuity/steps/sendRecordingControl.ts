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

const stages: Partial<Record<RecordingControlAction, RecordingWaitStage>> = {
  [RecordingControlAction.PAUSE]: 'pause',
  [RecordingControlAction.RESUME]: 'resume',
};

const cancelled = () => new DOMException('Recording control was cancelled', 'AbortError');

/**
 * Sends a control. If the response is lost, checks in the recording's state whether the service has accepted the
 * control.
 */
export async function sendRecordingControl(
  request: { control: RecordingControl; captureToken: string },
  signal?: AbortSignal,
): Promise<ControlRealtimeRecordingResponse> {
  if (signal?.aborted) throw cancelled();
  const { action, operationId, phase, recording } = request.control;
  const id = recording!.recordingId;
  const attempt = new AbortController();
  let lostAnswer: unknown;

  const poll = async () => {
    try {
      const { operation, snapshot } = await managedRecordingApi.getRealtimeRecording(
        id,
        { operationId, phase },
        attempt.signal,
      );
      const isTaken = operation?.operationId === operationId && operation.phase === phase;
      if (isTaken && snapshot?.recording?.recordingId === id)
        return create(ControlRealtimeRecordingResponseSchema, { operation, snapshot });
    } catch {
      // The next poll tries again.
    }
    return undefined;
  };
  let polling = Promise.resolve<ControlRealtimeRecordingResponse | undefined>(undefined);
  const pollInTurn = () => (polling = polling.then(poll));

  const confirmation = async () => {
    for (;;) {
      await abortableDelay(snapshotPollMs, attempt.signal);
      const confirmed = lostAnswer ? undefined : await pollInTurn();
      if (confirmed) return confirmed;
    }
  };
  const answer = async () => {
    try {
      return await managedRecordingApi.controlRealtimeRecording(request, attempt.signal);
    } catch (failure) {
      if (!isTransientControlError(failure)) throw failure;
      lostAnswer = failure;
      const confirmed = await pollInTurn();
      if (confirmed) return confirmed;
      throw failure;
    }
  };
  const timeout = async () => {
    await abortableDelay(recordingAnswerWaitMs, attempt.signal);
    throw lostAnswer ?? new RecordingControlWaitTimeout(stages[action]);
  };
  const cancellation = new Promise<never>((_, reject) => {
    signal?.addEventListener('abort', () => reject(cancelled()), { signal: attempt.signal });
  });

  try {
    return await Promise.race([answer(), confirmation(), timeout(), cancellation]);
  } finally {
    attempt.abort();
  }
}
