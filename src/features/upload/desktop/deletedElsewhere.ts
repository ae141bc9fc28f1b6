import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { momentsApi } from '#models/moments/api.ts';
import { errorCode } from '#transport/failures/errors.ts';

const pageLength = 100;

/**
 * Whether the user has deleted the moment. If the service has lost the moment instead, the file on this device may be
 * the only copy of the sound.
 */
export const hasUserDeleted = (momentId: number): Promise<boolean> =>
  momentsApi.getMoment(momentId).then(
    () => false,
    (failure: unknown) => errorCode(failure) === 'MOMENT_DELETED',
  );

/** Returns the ids that aren't among the user's moments. */
async function findMissing(momentIds: number[]): Promise<Set<number>> {
  const missing = new Set(momentIds);
  for (let offset = 0; missing.size > 0; offset += pageLength) {
    const { moments, has_more } = await momentsApi.listMoments({ offset, limit: pageLength });
    for (const { id } of moments) missing.delete(id);
    if (!has_more) break;
  }
  return missing;
}

/** Deletes the recordings on this computer whose moments the user has deleted on another device. */
export async function forgetDeletedElsewhere(userId: string): Promise<void> {
  const store = getLocalRecordingStore();
  if (!store?.uploadedMoments || !store.deleteUploaded) return;
  for (const momentId of await findMissing(await store.uploadedMoments(userId)))
    if (await hasUserDeleted(momentId)) await store.deleteUploaded(momentId);
}
