import { backoffDelay } from '#base/backoffDelay.ts';
import {
  CompleteMomentAssetUploadResponseSchema,
  MomentAssetUploadTicketSchema,
  type MomentAssetUploadTicket,
} from '#schema/vorlane/moment/v1/asset_upload_pb.ts';
import { retry } from '#base/retry.ts';
import { traceIdFromHeaders } from '#base/traceId.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';
import { errorStatus, isAbortError, isHttpError } from '#transport/failures/errors.ts';
import { findTicketFault, readUploadedAsset, uploadResponseError } from './uploadAnswers.ts';
import { isRetryableStatus } from './uploadErrors.ts';

/** What the service is told of a file before it is sent. */
export interface FileAnnouncement {
  filename: string;
  mime_type: string;
  source_type: string;
  size_bytes: number;
  /** In lower-case hexadecimal digits. */
  sha256: string;
  duration_sec: number;
}

/** The length as the service takes it: 0 when it is not known. */
export const wholeSeconds = (seconds = 0): number =>
  seconds > 0 && Number.isFinite(seconds) ? Math.ceil(seconds) : 0;

/** After 1, 2, 4 and 8 seconds; the fifth failure stands. */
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

/** Asks where to send a file. The same key gives the same upload. */
export async function initiateUpload(
  file: FileAnnouncement,
  key: string,
  signal?: AbortSignal,
): Promise<MomentAssetUploadTicket> {
  const ask = () =>
    apiCall('POST', '/moment-assets/uploads:initiate', {
      body: file,
      headers: { 'Idempotency-Key': key },
      signal,
      reply: MomentAssetUploadTicketSchema,
      read: (reply, { headers }) => ({ reply, traceId: traceIdFromHeaders(headers) }),
    });
  const { reply, traceId } = await retry(ask, retryDelay(), signal);
  const fault = findTicketFault(reply);
  if (fault) throw uploadResponseError('ticket', fault, traceId);
  return reply;
}

/** Asks the service to take over what the object store holds. */
export async function completeUpload(uploadId: string, signal?: AbortSignal): Promise<MomentAsset> {
  const ask = () =>
    apiCall('POST', path`/moment-assets/uploads/${uploadId}:complete`, {
      body: {},
      timeout: 9 * 60_000,
      signal,
      reply: CompleteMomentAssetUploadResponseSchema,
      read: (reply, { headers }) => ({ reply, traceId: traceIdFromHeaders(headers) }),
    });
  const { reply, traceId } = await retry(ask, retryDelay(409), signal);
  const asset = readUploadedAsset(reply);
  if (typeof asset === 'string') throw uploadResponseError('complete', asset, traceId);
  return asset;
}

export const abortUpload = (uploadId: string): Promise<void> =>
  apiCall('POST', path`/moment-assets/uploads/${uploadId}:abort`, { body: {} });
