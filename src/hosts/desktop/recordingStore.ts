/*
 * Keeps recordings as files in the desktop shell, along with the metadata that tracks each one
 * from recording to upload. A recording is begun, appended to and finalized as `pending`; a failed
 * upload makes it `retryable`, a successful one `uploaded`. No state is held here: lookups read
 * the file list from the plugin again, and changes go back as partial metadata updates. Without
 * the plugin, the storage of the older desktop host is used if there is one.
 */
import { t } from '#i18n/texts.ts';
import type { LocalRecordingStore } from './adapters.ts';
import type { RecordingFile } from './contract.ts';
import { getOlderDesktopHost } from './host.ts';
import {
  defaultRecordingTitle,
  filledText,
  isUploadCheckpoint,
  positiveNumber,
  toLocalRecording,
} from './localRecording.ts';
import { onePerSource } from './onePerSource.ts';
import { getRecordingFilesPlugin, type RecordingFiles } from './recordingFiles.ts';

/**
 * Any other status counts as waiting, including a missing one or that of a file still being
 * recorded.
 */
const isUploaded = ({ metadata }: RecordingFile) => metadata.status === 'uploaded';
const ownerOf = ({ metadata }: RecordingFile) => filledText(metadata.ownerId);

/** Removes undefined fields, so that they don't overwrite stored ones. */
const onlyKnown = (fields: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));

export const createDesktopRecordingStore = onePerSource(
  (files: RecordingFiles): LocalRecordingStore => {
    const listFiles = async () => (await files.list()).recordings;
    const findFile = async (id: string) => (await listFiles()).find((file) => file.id === id);
    const findWaiting = async (id: string) => {
      const file = await findFile(id);
      return file && !isUploaded(file) ? file : undefined;
    };

    const store: LocalRecordingStore = {
      getSettings: () => files.getSettings(),
      chooseDirectory: () => files.chooseDirectory({ title: t('settings.recordingStorage') }),

      // Runs a complete recording through the same three steps as a live one. `input` goes to both
      // the first and the last step, since each stores different fields of it.
      async save({ bytes, ...input }) {
        const file = await store.beginActive(input);
        if (!file) throw new Error('Recording could not be created');
        try {
          if (!(await store.appendActive(file.id, bytes)))
            throw new Error('Recording could not be written');
          const recording = await store.finalizeActive(file.id, input);
          if (!recording) throw new Error('Recording contains no audio');
          return recording;
        } catch (failure) {
          // Delete the incomplete file. It would otherwise be uploaded as a whole recording.
          await store.discardActive(file.id).catch(() => undefined);
          // The caller gets the first failure, because an error while discarding is swallowed
          // above.
          throw failure;
        }
      },

      // Title and time get defaults here, so a recording that is never finalized still has both.
      async beginActive({ filename, mimeType, ...input }) {
        const metadata = onlyKnown({
          title: filledText(input.title) ?? defaultRecordingTitle,
          occurredAt: filledText(input.occurredAt) ?? new Date().toISOString(),
          idempotencyKey: filledText(input.idempotencyKey),
          ownerId: filledText(input.ownerId),
        });
        return (await files.begin({ filename, mimeType, metadata })).recording;
      },

      // Sends a copy, so the caller can reuse its buffer while the append is still running.
      appendActive: async (id, bytes) => (await files.append({ id, data: bytes.slice() })).ok,

      // Sets no defaults: a title or time that isn't given is dropped by `onlyKnown`, and the one
      // from `beginActive` remains. Null means that the plugin returned no recording, which `save`
      // reports as missing audio.
      async finalizeActive(id, input) {
        const metadata = onlyKnown({
          title: filledText(input.title),
          occurredAt: filledText(input.occurredAt),
          idempotencyKey: filledText(input.idempotencyKey),
          durationSec: positiveNumber(input.durationSec),
          sourceText: filledText(input.sourceText),
          managedMomentId: positiveNumber(input.managedMomentId),
          status: 'pending',
          autoAttempts: 0,
          permanentError: false,
        });
        const { recording } = await files.finalizeRecording({ id, metadata });
        return recording ? toLocalRecording(recording) : null;
      },

      discardActive: async (id) => (await files.discard({ id })).ok,

      // Listing also claims files: with a user id, waiting files without an owner are first
      // assigned to that user. For user A and files of A, of B and of nobody, the result is the
      // first and the third, and the third now belongs to A. Without a user id, nothing is claimed
      // and the waiting files of all owners are returned.
      async listPending(userId) {
        const owner = filledText(userId);
        let waiting = (await listFiles()).filter((file) => !isUploaded(file));
        const ownerless = owner ? waiting.filter((file) => !ownerOf(file)) : [];
        for (const { id } of ownerless) await files.update({ id, metadata: { ownerId: owner } });
        // The first list still shows the claimed files without an owner, so the filter below would
        // drop them.
        if (ownerless.length > 0) waiting = (await listFiles()).filter((file) => !isUploaded(file));
        return waiting.filter((file) => !owner || ownerOf(file) === owner).map(toLocalRecording);
      },

      async read(id) {
        const { recording, data } = await files.read({ id });
        return recording && data ? { ...toLocalRecording(recording), bytes: data } : null;
      },

      // Counts automatic attempts: after 2 of them, another automatic failure stores 3, a manual
      // one leaves 2. A permanent error stays set through later failures, until `finalizeActive`
      // or `markUploaded` resets it. A file that no longer exists counts as handled.
      async markRetryable(id, error, { manual = false, permanent = false } = {}) {
        const file = await findFile(id);
        if (!file) return true;
        const { autoAttempts, permanentError } = toLocalRecording(file);
        const metadata = {
          status: 'retryable',
          error: filledText(error) ?? null,
          autoAttempts: autoAttempts + (manual ? 0 : 1),
          permanentError: permanentError || permanent,
        };
        await files.update({ id, metadata });
        return true;
      },

      // An undefined `realtimeFinalized` leaves the stored value as it is.
      async setManagedMoment(id, momentId, realtimeFinalized) {
        if (!positiveNumber(momentId)) return false;
        const metadata = onlyKnown({ managedMomentId: momentId, realtimeFinalized });
        await files.update({ id, metadata });
        return true;
      },

      // The nulls are sent on purpose: undefined stands for "leave unchanged" in this store, so it
      // couldn't clear the link to the moment.
      async leaveManagedMoment(id, idempotencyKey) {
        const metadata = { idempotencyKey, managedMomentId: null, realtimeFinalized: null };
        await files.update({ id, metadata });
      },

      // Refuses a file that is missing or already uploaded, so a late checkpoint can't return
      // after `markUploaded` has cleared it. Copies the three known fields, leaving out anything
      // else the object carries.
      async setUploadCheckpoint(id, checkpoint) {
        if (!isUploadCheckpoint(checkpoint) || !(await findWaiting(id))) return false;
        const { clientUploadKey, uploadId, objectUploaded } = checkpoint;
        const uploadCheckpoint = onlyKnown({ clientUploadKey, uploadId, objectUploaded });
        return (await files.update({ id, metadata: { uploadCheckpoint } })).ok;
      },

      async markUploaded(id, momentId) {
        const metadata = {
          status: 'uploaded',
          uploadCheckpoint: null,
          momentId,
          error: null,
          autoAttempts: 0,
          permanentError: false,
        };
        await files.update({ id, metadata });
        return true;
      },

      deletePending: async (id) =>
        (await findWaiting(id)) ? (await files.remove({ id })).ok : false,

      async deleteAllOf(userId) {
        for (const file of await listFiles())
          if (ownerOf(file) === userId) await files.remove({ id: file.id });
      },

      // A waiting file that is linked to the moment through `managedMomentId` alone is kept, as
      // its audio isn't uploaded yet.
      async deleteUploaded(momentId) {
        for (const file of await listFiles())
          if (isUploaded(file) && toLocalRecording(file).momentId === momentId)
            await files.remove({ id: file.id });
      },

      // Waiting files are searched too. `momentId` takes precedence: a file with `momentId` 7 and
      // `managedMomentId` 5 is found for 7, not for 5.
      async playbackForMoment(momentId) {
        const recording = (await listFiles())
          .map(toLocalRecording)
          .find((file) => (file.momentId ?? file.managedMomentId) === momentId);
        if (!recording) return null;
        const { url } = await files.playbackUrl({ id: recording.id });
        const { filename, durationSec } = recording;
        return url ? { url, filename, durationSec } : null;
      },
    };
    return store;
  },
);

export function getLocalRecordingStore(): LocalRecordingStore | undefined {
  const files = getRecordingFilesPlugin();
  return files ? createDesktopRecordingStore(files) : getOlderDesktopHost()?.recordingStorage;
}
