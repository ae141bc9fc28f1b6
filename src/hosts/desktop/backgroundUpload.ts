/*
 * Uploads files through the upload queue of the desktop shell. Opening a recording, a file or
 * bytes stores the source under a random handle. `send` looks this handle up, puts the source into
 * the queue, waits for the final state and turns it into a result. A handle carries one attempt at
 * a time, can be sent again afterwards, and stays valid until `close`. If the shell lacks the
 * needed plugins, the uploader of an older shell is used instead.
 */
import { hashBlobSha256 } from '#base/hashBlob.ts';
import { randomUuid } from '#base/random.ts';
import { thrownMessage } from '#base/thrownMessage.ts';
import type {
  BackgroundUpload,
  BackgroundUploadHandle,
  BackgroundUploadResult,
} from './adapters.ts';
import type { DesktopPlugins, UploadSource, UploadState } from './contract.ts';
import { followUploads, quietly, uploadLabel } from './followUploads.ts';
import { getOlderDesktopHost, getDesktopPlugin } from './host.ts';
import { positiveNumber } from './localRecording.ts';
import { onePerSource } from './onePerSource.ts';
import { getRecordingFilesPlugin } from './recordingFiles.ts';
import { type FormUploadTicket, validateUploadTicket } from './uploadTicket.ts';

const mostBytesInMemory = 10 * 1024 * 1024;

/** One attempt to upload a file. */
interface RunningUpload {
  /**
   * The id in the shell's queue. It is new for each attempt, unlike the handle.
   */
  id: string;
  cancelled: boolean;
}

interface OpenUpload {
  handle: BackgroundUploadHandle;
  source: UploadSource;
  /**
   * Present only while `send` is working on this upload.
   */
  running?: RunningUpload;
}

const refusal = (message: string): BackgroundUploadResult => ({ ok: false, status: null, message });
const cancelled = { ...refusal('upload cancelled'), aborted: true };

/**
 * A success without a status counts as 200, and a missing or empty error becomes 'upload failed'.
 */
function resultOf({ state, status, error }: UploadState): BackgroundUploadResult {
  if (state === 'succeeded') return { ok: true, status: status ?? 200 };
  if (state === 'cancelled') return cancelled;
  return { ok: false, status: positiveNumber(status) ?? null, message: error || 'upload failed' };
}

export const createDesktopBackgroundUpload = onePerSource(
  (queue: DesktopPlugins['BackgroundUpload']): BackgroundUpload => {
    // Handles exist only in the memory of this page, so `send` refuses one from before a reload.
    // An entry holds its source, including bytes, until `close` is called.
    const open = new Map<string, OpenUpload>();
    const { prepareOnce, finalStateOf, progress } = followUploads(queue);

    // The queue may try only once, so a failure comes back to the caller of `send` instead of
    // being retried here.
    const enqueue = ({ handle, source }: OpenUpload, id: string, ticket: FormUploadTicket) =>
      queue.enqueue({
        id,
        url: ticket.uploadURL,
        method: 'POST',
        file: source,
        multipart: {
          fields: ticket.formFields,
          fileField: 'file',
          filename: handle.filename,
          contentType: ticket.formFields['Content-Type']!,
        },
        maxAttempts: 1,
        label: uploadLabel,
      });

    async function run(
      upload: OpenUpload,
      running: RunningUpload,
      ticket: FormUploadTicket,
    ): Promise<BackgroundUploadResult> {
      await prepareOnce();
      // `cancel` may have been called during the preparation. Nothing is in the queue yet, so
      // there is nothing to clean up.
      if (running.cancelled) return cancelled;
      const { id } = running;
      // Starts to follow the upload before it enters the queue, so that even a very quick end is
      // noticed.
      const { ended, stop } = finalStateOf(id, upload.handle.handle);
      try {
        await enqueue(upload, id, ticket);
        // The upload was cancelled before the queue knew it, so cancel it again.
        if (running.cancelled) await quietly(() => queue.cancel({ id }));
        const state = await ended;
        await quietly(() => queue.remove({ id }));
        return resultOf(state);
      } catch (failure) {
        // An error of the queue becomes part of the result, because callers of `send` expect a
        // result rather than a rejection.
        return refusal(thrownMessage(failure));
      } finally {
        stop();
      }
    }

    function keep(
      source: UploadSource,
      description: Omit<BackgroundUploadHandle, 'handle'>,
    ): BackgroundUploadHandle {
      // A new handle each time: opening the same file twice gives two independent uploads.
      const handle = { handle: randomUuid(), ...description };
      open.set(handle.handle, { handle, source });
      return handle;
    }

    async function cancel({ handle }: BackgroundUploadHandle): Promise<void> {
      const running = open.get(handle)?.running;
      if (!running) return;
      // The flag comes first, for the case that the queue doesn't know the id yet. `run` checks it
      // before and after enqueuing.
      running.cancelled = true;
      await quietly(() => queue.cancel({ id: running.id }));
    }

    return {
      async openRecording(id) {
        const recording = (await getRecordingFilesPlugin()?.get({ id }))?.recording;
        // The handle must state the hash, so a recording without one can't be opened, just like an
        // unknown id.
        if (!recording?.sha256) return null;
        // The queue gets only the id, so the contents needn't be loaded into the page.
        return keep(
          { recordingId: id },
          {
            filename: recording.filename,
            mimeType: recording.mimeType || 'application/octet-stream',
            size: recording.size,
            sha256: recording.sha256,
            durationSec: positiveNumber(recording.metadata.durationSec),
          },
        );
      },

      // The hash is computed before `keep` is called, so no handle exists if reading the file
      // fails.
      openFile: async (file, { filename, mimeType, durationSec } = {}) =>
        keep(
          { file },
          {
            filename: filename || file.name || 'upload.bin',
            mimeType: mimeType || file.type || 'application/octet-stream',
            size: file.size,
            sha256: await hashBlobSha256(file),
            durationSec: positiveNumber(durationSec),
          },
        ),

      async openBytes(bytes, { filename, mimeType, durationSec } = {}) {
        if (bytes.length > mostBytesInMemory) return null;
        // A private copy: if the caller reuses its buffer later, the upload still matches its size
        // and hash.
        const data = Uint8Array.from(bytes);
        return keep(
          { data },
          {
            filename: filename || 'upload.bin',
            mimeType: mimeType || 'application/octet-stream',
            size: data.length,
            sha256: await hashBlobSha256(new Blob([data])),
            durationSec: positiveNumber(durationSec),
          },
        );
      },

      async send({ handle }, ticket) {
        const upload = open.get(handle);
        if (!upload) return refusal('upload handle is no longer available');
        if (upload.running) return refusal('upload is already in progress');
        // Checked before the upload is marked as running, so a refused ticket leaves the handle
        // free for another attempt.
        const fault = validateUploadTicket(ticket);
        if (fault) return refusal(fault);
        // Set this before the first `await`, so that a second call of `send` sees it.
        upload.running = { id: randomUuid(), cancelled: false };
        try {
          // With a plain `return`, the `finally` block would run at once and a second `send` could
          // start during the upload.
          return await run(upload, upload.running, ticket);
        } finally {
          upload.running = undefined;
        }
      },

      cancel,

      async close(handle) {
        if (!open.has(handle.handle)) return false;
        // Must come before the deletion, because `cancel` finds the running attempt through the
        // map. It does so before its first `await`, so the entry can then go.
        const cancelling = cancel(handle);
        open.delete(handle.handle);
        await cancelling;
        return true;
      },

      onProgress(callback) {
        // Not awaited, since the caller needs the function for unsubscribing immediately.
        void prepareOnce();
        return progress.add(callback);
      },
    };
  },
);

/**
 * The queue alone isn't enough: `openRecording` also needs the plugin for recording files. If
 * either is missing, an older shell's uploader is returned, or undefined.
 */
export function getBackgroundUpload(): BackgroundUpload | undefined {
  const queue = getRecordingFilesPlugin()
    ? getDesktopPlugin('BackgroundUpload', [
        'enqueue',
        'get',
        'list',
        'cancel',
        'remove',
        'addListener',
      ])
    : undefined;
  return queue ? createDesktopBackgroundUpload(queue) : getOlderDesktopHost()?.momentUpload;
}
