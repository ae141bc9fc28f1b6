import { retry } from '#base/retry.ts';
import type { RealtimeRecordingCapabilities } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import { isAbortError, isRetryableError } from '#transport/failures/errors.ts';
import { managedRecordingApi } from '../api.ts';

let pending: Promise<RealtimeRecordingCapabilities> | undefined;

const attempts = 3;
const retryDelayMs = 1000;

/** Requests the capabilities, and tries again after a failure, so that the user needn't start again. */
const request = () =>
  retry(
    () => managedRecordingApi.getRealtimeRecordingCapabilities(true),
    (failure, attempt) => {
      const mayPass = navigator.onLine && !isAbortError(failure) && isRetryableError(failure);
      return mayPass && attempt + 1 < attempts ? retryDelayMs : undefined;
    },
  );

/** Requests the capabilities of the service early, while the microphone opens. */
export function requestRecordingCapabilities(): void {
  pending = request();
  pending.catch(() => {});
}

/** Returns the response for the current start. Each response is used only once. */
export function readRecordingCapabilities(): Promise<RealtimeRecordingCapabilities> {
  const answer = pending ?? request();
  pending = undefined;
  return answer;
}
