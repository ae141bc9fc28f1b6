import { retry } from '#base/retry.ts';
import type { RealtimeRecordingCapabilities } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import { isAbortError, isRetryableError } from '#transport/failures/errors.ts';
import { managedRecordingApi } from '../api.ts';

let asked: Promise<RealtimeRecordingCapabilities> | undefined;

const attempts = 3;
const breathMs = 1000;

/** A start that began anew for one failure would ask its user to share the screen again. */
const ask = () =>
  retry(
    () => managedRecordingApi.getRealtimeRecordingCapabilities(true),
    (failure, attempt) => {
      const mayPass = navigator.onLine && !isAbortError(failure) && isRetryableError(failure);
      return mayPass && attempt + 1 < attempts ? breathMs : undefined;
    },
  );

/** Each start asks what the service can do before its microphone is open, so that the answer is there by then. */
export function askRecordingCapabilities(): void {
  asked = ask();
  asked.catch(() => {});
}

/** The answer to the start that is under way. It is good for one. */
export function readRecordingCapabilities(): Promise<RealtimeRecordingCapabilities> {
  const answer = asked ?? ask();
  asked = undefined;
  return answer;
}
