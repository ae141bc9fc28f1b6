import { createListeners } from '#base/listeners.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { momentsApi } from './api.ts';
import type { KnowledgePlacement } from './calls.ts';
import type { Moment } from './moment.ts';

const listeners = createListeners<[Moment]>();

/** Runs the listener with every moment that the user renames or files elsewhere, on whichever page. */
export const onMomentUpdate = listeners.add;

/** Renames a moment, or files it elsewhere. */
export async function updateMoment(
  momentId: number,
  patch: { title?: string; knowledge?: KnowledgePlacement },
): Promise<void> {
  // An answer that came late would bring an earlier title back.
  const moment = await withDocumentLock(`moment:${momentId}`, () =>
    momentsApi.updateMoment(momentId, patch),
  );
  listeners.tell(moment);
}
