import { ignoreNotFound } from '#transport/failures/errors.ts';
import { knowledgeApi } from './api.ts';
import type { KnowledgeEntryRecord } from './calls.ts';

/** Deletes an entry as its reader knows it. Returns what is left: the entry, if it says something else by now. */
export async function deleteEntry({
  id,
  etag,
}: KnowledgeEntryRecord): Promise<KnowledgeEntryRecord[]> {
  try {
    const newest = await knowledgeApi.getKnowledge(id);
    if (newest.etag !== etag) return [newest];
    await knowledgeApi.deleteKnowledge(id);
  } catch (failure) {
    ignoreNotFound(failure);
  }
  return [];
}
