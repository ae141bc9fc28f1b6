import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import { errorStatus } from '#transport/failures/errors.ts';

/** What the client waits for: stored audio, a pause, or the end of a pause. */
export type RecordingWaitStage = 'audio' | 'pause' | 'resume';

/** Thrown if the service doesn't bring a recording into the expected state in time. */
export class RecordingControlWaitTimeout extends Error {
  override name = 'RecordingControlWaitTimeout';

  constructor(
    readonly stage?: RecordingWaitStage,
    /** The last state that the service reported during the wait. */
    readonly snapshot?: RealtimeRecordingSnapshot,
  ) {
    super('录音状态尚未就绪，请稍后重试');
  }
}

/** Thrown if sound is captured faster than this device can store it. */
export class RecordingAudioBacklogError extends Error {
  override name = 'RecordingAudioBacklogError';

  constructor() {
    super('Recording persistence backlog exceeded');
  }
}

export const isConflictError = (failure: unknown): boolean => errorStatus(failure) === 409;

/** Whether the service may have carried out a request that failed, for example because only the response was lost. */
export function isTransientControlError(failure: unknown): boolean {
  const status = errorStatus(failure) ?? 0;
  return status === 0 || (status >= 500 && status <= 599);
}

/** Whether the service would refuse the same control again. */
export const isRejectedControlError = (failure: unknown): boolean =>
  [400, 412, 422].includes(errorStatus(failure) ?? 0);
