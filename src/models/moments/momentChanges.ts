import { createListeners } from '#base/listeners.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { momentsApi } from './api.ts';
import type { KnowledgePlacement } from './calls.ts';
import type { Moment } from './moment.ts';

const updates = createListeners<[moment: Moment]>();
const deletions = createListeners<[momentId: number]>();

/** Runs the listener with every moment that the user renames or files elsewhere, on whichever page. */
export const onMomentUpdate = updates.add;

/** Runs the listener with the id of every moment that the user deletes. */
export const onMomentDeletion = deletions.add;

/** Renames a moment, or files it elsewhere. */
export async function updateMoment(
  momentId: number,
  patch: { title?: string; knowledge?: KnowledgePlacement },
): Promise<void> {
  // An answer that came late would bring an earlier title back.
  const moment = await withDocumentLock(`moment:${momentId}`, () =>
    momentsApi.updateMoment(momentId, patch),
  );
  updates.tell(moment);
}

export async function deleteMoment(momentId: number): Promise<void> {
  await momentsApi.deleteMoment(momentId).catch(ignoreNotFound);
  deletions.tell(momentId);
}
