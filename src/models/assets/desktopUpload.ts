/*
 * Uploads a file or a local recording through the desktop application. `open` obtains a handle,
 * whose name, size and hash make up the announcement, and `uploadWithCheckpoint` then drives the
 * transport's `announce` and `send`. Progress and cancellation are tied to that handle, which is
 * closed whether the upload succeeds or fails.
 */
import { clamp } from '#base/clamp.ts';
import type { BackgroundUpload, BackgroundUploadHandle } from '#hosts/desktop/adapters.ts';
import { t } from '#i18n/texts.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { sendFromPage } from './browserTransport.ts';
import { type UploadTransport, uploadWithCheckpoint } from './checkpointedUpload.ts';
import { ObjectStoreError } from './objectStoreError.ts';
import { isDelivered, untilDelivered } from './untilDelivered.ts';
import { wholeSeconds } from './uploadCalls.ts';
import { assertDirectUploadSize, PermanentUploadError } from './uploadErrors.ts';
import { normalizeUploadMimeType } from './uploadMimeType.ts';
import type {
  AssetKind,
  LocalRecordingReference,
  MomentAssetUploadOptions,
} from './uploadOptions.ts';

async function open(
  uploads: BackgroundUpload,
  source: File | LocalRecordingReference,
  kind: AssetKind,
): Promise<BackgroundUploadHandle> {
  if ('localRecordingId' in source) {
    const recording = await uploads.openRecording(source.localRecordingId);
    if (!recording) throw new PermanentUploadError(t('errors.localRecordingMissing'));
    return recording;
  }
  const description = {
    filename: source.name || 'upload.bin',
    mimeType: normalizeUploadMimeType(source.name, source.type, kind),
  };
  // A rejection of `openFile` counts like an empty result. Only then is the whole file read into
  // memory, so that its bytes can be handed over instead.
  const handle =
    (await uploads.openFile(source, description).catch(() => null)) ??
    (await uploads.openBytes(new Uint8Array(await source.arrayBuffer()), description));
  if (!handle) throw new Error(t('errors.uploadFileFailed'));
  return handle;
}

/**
 * Uploads a file through the desktop application, which reads the file from the disk and continues while the page is
 * hidden.
 */
export async function uploadThroughDesktop(
  uploads: BackgroundUpload,
  source: File | LocalRecordingReference,
  kind: AssetKind,
  options: MomentAssetUploadOptions,
): Promise<MomentAsset> {
  const { signal, onProgress } = options;
  const handle = await open(uploads, source, kind);
  const { size, sha256 } = handle;
  const cancel = () => void uploads.cancel(handle);
  signal?.addEventListener('abort', cancel);
  // Progress can belong to another upload, so the handles are compared. An empty file is skipped
  // to avoid dividing by zero. For example, 50 of 200 bytes reports 0.25.
  const unsubscribe = uploads.onProgress((progress) => {
    if (progress.handle === handle.handle && size > 0)
      onProgress?.(clamp(progress.sent / size, 0, 1));
  });
  const transport: UploadTransport = {
    async announce() {
      assertDirectUploadSize(size);
      // A duration from the caller, even 0, takes precedence over that of the handle.
      return {
        filename: handle.filename || 'upload.bin',
        mime_type: normalizeUploadMimeType(handle.filename, handle.mimeType, kind),
        source_type: kind,
        size_bytes: size,
        sha256,
        duration_sec: wholeSeconds(options.durationSec ?? handle.durationSec),
      };
    },
    send: (ticket) =>
      untilDelivered(async () => {
        const { uploadUrl: uploadURL, method, formFields } = ticket;
        const form = { uploadURL, method, formFields };
        const { ok, status, message } = await uploads.send(handle, form);
        if (ok || (status !== null && isDelivered(status))) return;
        // The application can't read a file that only the page holds, for example after a draft was restored.
        if (source instanceof File && message?.includes('no local path'))
          return sendFromPage(source, ticket, signal);
        // Without a status there is no HTTP answer to report, so this is a plain error and not an
        // `ObjectStoreError`.
        if (status === null) throw new Error(message || t('errors.uploadFailed'));
        throw new ObjectStoreError(t('errors.uploadFailed'), status, {
          cause: new Error(`OSS HTTP ${status}`),
        });
      }, signal),
  };
  try {
    // A signal that was aborted while `open` was running no longer fires its event, so the
    // listener misses it. The check stands inside the `try` so that the handle is still closed.
    signal?.throwIfAborted();
    return await uploadWithCheckpoint(transport, options);
  } finally {
    signal?.removeEventListener('abort', cancel);
    unsubscribe();
    // A failure to close is ignored, because it would otherwise replace the result or the error of
    // the upload.
    await uploads.close(handle).catch(() => false);
  }
}
