import { isNotFoundError } from '#transport/failures/errors.ts';
import { knowledgeApi } from './api.ts';
import type { KnowledgeEntryRecord } from './calls.ts';

interface Outcome {
  /** The key of the message for the user. */
  told: 'deleted' | 'changedNotDeleted' | 'notAvailable';
  /** Contains the newest version of the entry if somebody has changed it. Otherwise empty. */
  left: KnowledgeEntryRecord[];
}

/** Deletes an entry, unless somebody has changed it since it was shown to the user. */
export async function deleteEntry({ id, etag }: KnowledgeEntryRecord): Promise<Outcome> {
  try {
    const newest = await knowledgeApi.getKnowledge(id);
    if (newest.etag !== etag) return { told: 'changedNotDeleted', left: [newest] };
    await knowledgeApi.deleteKnowledge(id);
    return { told: 'deleted', left: [] };
  } catch (failure) {
    if (!isNotFoundError(failure)) throw failure;
    // The author may have made the entry private, so don't claim that the entry was deleted.
    return { told: 'notAvailable', left: [] };
  }
}
