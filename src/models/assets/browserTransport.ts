/*
 * Uploads a file from the page to the object store. `browserTransport` supplies the two steps that
 * `uploadWithCheckpoint` drives: `announce` describes the file to the service, and `send` posts it
 * with the ticket that the service returned. `sendFromPage` makes a single attempt, which
 * `untilDelivered` wraps.
 */
import { hashBlobSha256 } from '#base/hashBlob.ts';
import { t } from '#i18n/texts.ts';
import type { MomentAssetUploadTicket } from '#schema/vorlane/moment/v1/asset_upload_pb.ts';
import type { UploadTransport } from './checkpointedUpload.ts';
import { postObjectStoreForm } from './objectStore.ts';
import { ObjectStoreError, objectStoreResponseError } from './objectStoreError.ts';
import { isDelivered, untilDelivered } from './untilDelivered.ts';
import { wholeSeconds } from './uploadCalls.ts';
import { assertDirectUploadSize } from './uploadErrors.ts';
import { normalizeUploadMimeType } from './uploadMimeType.ts';
import type { AssetKind, MomentAssetUploadOptions } from './uploadOptions.ts';

/** Sends the file once, from the page or through the native application on Android. Throws if it isn't stored. */
export async function sendFromPage(
  file: File,
  { uploadUrl, formFields }: MomentAssetUploadTicket,
  signal?: AbortSignal,
): Promise<void> {
  const contentType = formFields['Content-Type']!;
  // Slicing over the full size gives the same bytes under the type that the form names, so that
  // the file and its `Content-Type` field agree.
  const blob = file.type === contentType ? file : file.slice(0, file.size, contentType);
  const sent = { blob, filename: file.name || 'upload.bin', contentType };
  const answer = await postObjectStoreForm(uploadUrl, formFields, sent, signal);
  if (isDelivered(answer.status)) return;
  // The store's answer is kept as the cause, while the message is the translated text.
  const cause = await objectStoreResponseError(answer, 'OSS');
  throw new ObjectStoreError(t('errors.uploadFailed'), cause.status, { cause });
}

/** Returns the transport of a page that has no desktop application. */
export function browserTransport(
  file: File,
  kind: AssetKind,
  { signal, durationSec }: MomentAssetUploadOptions,
): UploadTransport {
  return {
    async announce() {
      // The size is checked before the hash is computed, so a file that is too large is refused
      // without being read.
      assertDirectUploadSize(file.size);
      return {
        filename: file.name || 'upload.bin',
        mime_type: normalizeUploadMimeType(file.name, file.type, kind),
        source_type: kind,
        size_bytes: file.size,
        sha256: await hashBlobSha256(file, signal),
        duration_sec: wholeSeconds(durationSec),
      };
    },
    send: (ticket) => untilDelivered(() => sendFromPage(file, ticket, signal), signal),
  };
}
