import { isNotFoundError } from '#transport/failures/errors.ts';
import { knowledgeApi } from './api.ts';
import type { KnowledgeEntryRecord } from './calls.ts';

interface Outcome {
  /** The key of what there is to say. */
  told: 'deleted' | 'changedNotDeleted' | 'notAvailable';
  /** The entry, if it says something else by now. */
  left: KnowledgeEntryRecord[];
}

/** Deletes an entry as its reader knows it. */
export async function deleteEntry({ id, etag }: KnowledgeEntryRecord): Promise<Outcome> {
  try {
    const newest = await knowledgeApi.getKnowledge(id);
    if (newest.etag !== etag) return { told: 'changedNotDeleted', left: [newest] };
    await knowledgeApi.deleteKnowledge(id);
    return { told: 'deleted', left: [] };
  } catch (failure) {
    if (!isNotFoundError(failure)) throw failure;
    // Its author may still have it, and keep it to themselves.
    return { told: 'notAvailable', left: [] };
  }
}
