/*
 * Retries a failed addition once, without the moments that turn out to be deleted.
 */
import { projectRecordingsApi } from '#features/projects/recordingsApi.ts';
import type { ProjectReference } from '#features/projects/records.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';

/** Adds moments to a project. If another device has deleted some of them, adds the others. */
export async function linkMeetings(project: ProjectReference, momentIds: readonly number[]) {
  try {
    return await projectRecordingsApi.addToProject(project, momentIds);
  } catch (failure) {
    // Other failures say nothing about deleted moments, so they go straight to the caller.
    if (!isNotFoundError(failure)) throw failure;
    const areGone = await Promise.all(momentIds.map(isMomentGone));
    const remainingIds = momentIds.filter((_, index) => !areGone[index]);
    // A retry only makes sense if some, but not all, moments are gone: with 3 ids and 1 gone, it
    // sends 2.
    if (remainingIds.length === 0 || remainingIds.length === momentIds.length) throw failure;
    return projectRecordingsApi.addToProject(project, remainingIds);
  }
}
