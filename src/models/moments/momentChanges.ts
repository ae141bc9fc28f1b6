import { createListeners } from '#base/listeners.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { momentsApi } from './api.ts';
import type { KnowledgePlacement } from './calls.ts';
import type { Moment } from './moment.ts';

const updates = createListeners<[moment: Moment]>();
const deletions = createListeners<[momentId: number]>();

/** Adds a listener for moments that the user has renamed or moved to another folder, on any page. */
export const onMomentUpdate = updates.add;

/** Adds a listener for the ids of moments that the user has deleted. */
export const onMomentDeletion = deletions.add;

/** Renames a moment, or moves it to another folder. */
export async function updateMoment(
  momentId: number,
  patch: { title?: string; knowledge?: KnowledgePlacement },
): Promise<void> {
  // Send one update at a time. If the responses arrived in the wrong order, lists would show an earlier title again.
  const moment = await withDocumentLock(`moment:${momentId}`, () =>
    momentsApi.updateMoment(momentId, patch),
  );
  updates.tell(moment);
}

export async function deleteMoment(momentId: number): Promise<void> {
  await momentsApi.deleteMoment(momentId).catch(ignoreNotFound);
  deletions.tell(momentId);
}
