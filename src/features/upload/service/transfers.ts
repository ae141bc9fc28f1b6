import { hashBlobMd5 } from '#base/hashBlob.ts';
import { nameWithoutExtension } from '#base/nameWithoutExtension.ts';
import { postObjectStoreForm, putIntoObjectStore } from '#models/assets/objectStore.ts';
import { objectStoreResponseError } from '#models/assets/objectStoreError.ts';
import { isPlainSecureAddress } from '#models/assets/uploadAnswers.ts';
import type { RecordingMultipartPartTicket } from '#schema/vorlane/recording/v1/multipart_upload_pb.ts';
import type { RecordingSegmentUploadTicket } from '#schema/vorlane/recording/v1/segment_upload_pb.ts';
import { whileRetryable } from './retryable.ts';

/** Returns the checksum of a part. The object store compares it with the uploaded bytes. */
export const recordingPartContentMd5 = hashBlobMd5;

/** Uploads one part of a recording to the object store. */
export async function putRecordingMultipartPart(
  { method, uploadUrl, headers }: RecordingMultipartPartTicket,
  bytes: Blob,
  signal?: AbortSignal,
): Promise<void> {
  if (method !== 'PUT' || !isPlainSecureAddress(uploadUrl))
    throw new Error('Invalid recording multipart part upload ticket');
  await whileRetryable(
    () => putIntoObjectStore(uploadUrl, headers, bytes, 'Recording multipart OSS', signal),
    signal,
  );
}

export const segmentFilename = (filename: string, sequence: number): string =>
  `${nameWithoutExtension(filename)}-segment-${sequence}`;

/** Uploads one segment of a recording to the object store. */
export async function postRecordingSegment(
  { method, uploadUrl, formFields }: RecordingSegmentUploadTicket,
  segment: Blob,
  filename: string,
  signal?: AbortSignal,
): Promise<void> {
  if (method !== 'POST' || !isPlainSecureAddress(uploadUrl))
    throw new Error('Invalid recording segment upload ticket');
  const contentType = formFields['Content-Type'] ?? segment.type;
  const blob = segment.slice(0, segment.size, contentType);
  const file = { blob, filename, contentType };
  await whileRetryable(async () => {
    const answer = await postObjectStoreForm(uploadUrl, formFields, file, signal);
    if (answer.ok) return;
    const failure = await objectStoreResponseError(answer, 'Recording segment OSS');
    // The object store already has a file with this name. Only the service can tell whether that is the same segment.
    throw answer.status === 409 ? Object.assign(failure, { retryable: false }) : failure;
  }, signal);
}
