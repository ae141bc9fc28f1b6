import { backoffDelay } from '#base/backoffDelay.ts';
import { retry } from '#base/retry.ts';
import { traceIdFromHeaders } from '#base/traceId.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { errorStatus, isAbortError, isHttpError } from '#transport/failures/errors.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';
import {
  readTicket,
  readUploadedAsset,
  uploadResponseError,
  type UploadStage,
} from './uploadAnswers.ts';
import { isRetryableStatus } from './uploadErrors.ts';

/** The description of a file that the service needs before the upload. */
export interface FileAnnouncement {
  filename: string;
  mime_type: string;
  source_type: string;
  size_bytes: number;
  /** The checksum of the file, in lower-case hexadecimal digits. */
  sha256: string;
  duration_sec: number;
}

/** Returns a duration in whole seconds, or 0 if the duration is unknown. */
export const wholeSeconds = (seconds = 0): number =>
  seconds > 0 && Number.isFinite(seconds) ? Math.ceil(seconds) : 0;

/** Returns the delay before the next attempt: 1, 2, 4 and 8 seconds. Undefined after the fifth attempt. */
export const uploadRetryDelay = (attempt: number): number | undefined =>
  attempt < 4 ? backoffDelay(attempt) : undefined;

const retryDelay =
  (...passing: number[]) =>
  (failure: unknown, attempt: number): number | undefined => {
    if (!isHttpError(failure) || isAbortError(failure)) return undefined;
    const status = errorStatus(failure);
    const passes = status === undefined || isRetryableStatus(status) || passing.includes(status);
    return passes ? uploadRetryDelay(attempt) : undefined;
  };

/** Sends a request with retries, and reads the response. `read` returns a string if the response is invalid. */
async function postAndRead<Result>(
  stage: UploadStage,
  read: (json: unknown) => Result | string,
  post: () => Promise<HttpResponse>,
  ...retried: [delayAfter: ReturnType<typeof retryDelay>, signal?: AbortSignal]
): Promise<Result> {
  const { data, headers } = await retry(post, ...retried);
  const result = read(data);
  if (typeof result !== 'string') return result;
  throw uploadResponseError(stage, result, traceIdFromHeaders(headers));
}

/** Requests a ticket that allows uploading a file. The same key returns the same upload. */
export const initiateUpload = (file: FileAnnouncement, key: string, signal?: AbortSignal) =>
  postAndRead(
    'ticket',
    readTicket,
    () =>
      apiClient.post('/moment-assets/uploads:initiate', file, {
        headers: { 'Idempotency-Key': key },
        signal,
      }),
    retryDelay(),
    signal,
  );

/** Completes an upload: the service takes over the file from the object store. */
export const completeUpload = (uploadId: string, signal?: AbortSignal) =>
  postAndRead(
    'complete',
    readUploadedAsset,
    () =>
      apiClient.post(
        path`/moment-assets/uploads/${uploadId}:complete`,
        {},
        { timeoutMs: 9 * 60_000, signal },
      ),
    retryDelay(409),
    signal,
  );

export const abortUpload = (uploadId: string): Promise<void> =>
  apiCall('POST', path`/moment-assets/uploads/${uploadId}:abort`, { body: {} });
