/*
 * Provides the upload road on which the page sends a file to the object store as a form.
 * `announce` describes the file by its type, size and checksum, and `send` posts it with the form
 * fields that it is given. Each try offers the form to the native shell first and uses `fetch` if
 * that returns no answer.
 */
import { hashBlobSha256 } from '#base/hashBlob.ts';
import { t } from '#texts/texts.ts';
import type { UploadRoad } from './checkpointedUpload.ts';
import { fetchWithUploadTimeout, nativeObjectStoreFormPost } from './objectStore.ts';
import { objectStoreResponseError } from './objectStoreError.ts';
import { wholeSeconds } from './uploadCalls.ts';
import { isDelivered, untilDelivered } from './untilDelivered.ts';
import { assertDirectUploadSize } from './uploadErrors.ts';
import { normalizeUploadMimeType } from './uploadMimeType.ts';
import type { AssetKind, MomentAssetUploadOptions } from './uploadMomentAsset.ts';

function formOf(fields: Record<string, string>, blob: Blob, filename: string): FormData {
  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) form.append(name, value);
  // The file comes after the other fields, because object stores with form uploads of this kind
  // ignore fields that follow it.
  form.append('file', blob, filename);
  return form;
}

/** The page sends the file itself; on Android through the shell. */
export function browserRoad(
  file: File,
  kind: AssetKind,
  { signal, durationSec }: MomentAssetUploadOptions,
): UploadRoad {
  const filename = file.name || 'upload.bin';
  return {
    async announce() {
      // Runs before the hash, so that a file refused for its size isn't read in full first.
      assertDirectUploadSize(file.size);
      return {
        filename,
        mime_type: normalizeUploadMimeType(file.name, file.type, kind),
        source_type: kind,
        size_bytes: file.size,
        sha256: await hashBlobSha256(file, signal),
        duration_sec: wholeSeconds(durationSec),
      };
    },
    send({ uploadUrl, method, formFields }) {
      const contentType = formFields['Content-Type']!;
      // The file part must carry the same type as the `Content-Type` field. If the file has no
      // type and the field says `audio/webm`, `slice` gives the same bytes with that type.
      const blob = file.type === contentType ? file : file.slice(0, file.size, contentType);
      return untilDelivered(async () => {
        const answer =
          (await nativeObjectStoreFormPost(
            uploadUrl,
            formFields,
            { blob, filename, contentType },
            signal,
          )) ??
          (await fetchWithUploadTimeout(uploadUrl, {
            method,
            body: formOf(formFields, blob, filename),
            signal,
          }));
        // `fetch` doesn't reject on an error status, so a refused upload has to be thrown here to
        // count as a failure in `untilDelivered`.
        if (!isDelivered(answer.status))
          throw await objectStoreResponseError(answer, `${t('errors.uploadFailed')} OSS`);
      }, signal);
    },
  };
}
