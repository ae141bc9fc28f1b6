import { isNotFoundError } from '#transport/failures/errors.ts';
import { knowledgeApi } from './api.ts';
import type { KnowledgeEntryRecord } from './calls.ts';

interface Outcome {
  /** The key of the message for the user. */
  message: 'deleted' | 'changedNotDeleted' | 'notAvailable';
  /** Contains the newest version of the entry if somebody has changed it. Otherwise empty. */
  remaining: KnowledgeEntryRecord[];
}

/** Deletes an entry, unless somebody has changed it since it was shown to the user. */
export async function deleteEntry({ id, etag }: KnowledgeEntryRecord): Promise<Outcome> {
  try {
    const newest = await knowledgeApi.getKnowledge(id);
    if (newest.etag !== etag) return { message: 'changedNotDeleted', remaining: [newest] };
    await knowledgeApi.deleteKnowledge(id);
    return { message: 'deleted', remaining: [] };
  } catch (failure) {
    if (!isNotFoundError(failure)) throw failure;
    // The author may have made the entry private, so don't claim that the entry was deleted.
    return { message: 'notAvailable', remaining: [] };
  }
}
