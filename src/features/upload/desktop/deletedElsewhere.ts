import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { momentsApi } from '#models/moments/api.ts';
import { errorCode } from '#transport/failures/errors.ts';

const pageLength = 100;

/** That a moment is missing is not enough: should the service have lost it, the file here is the only sound that is left. */
export const hasUserDeleted = (momentId: number): Promise<boolean> =>
  momentsApi.getMoment(momentId).then(
    () => false,
    (failure: unknown) => errorCode(failure) === 'MOMENT_DELETED',
  );

/** Those that are not among the moments of the user. */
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
