import { errorCode } from '#transport/failures/errors.ts';
import { knowledgeApi } from './api.ts';
import type { KnowledgeDraft, KnowledgeEntryRecord } from './calls.ts';
import { draftOf, isSameDraft } from './draft.ts';

/** Whether somebody else has saved the entry since it was opened. */
export const isEntryConflict = (failure: unknown): boolean =>
  errorCode(failure) === 'KNOWLEDGE_ETAG_MISMATCH';

/** Saves a draft as a new entry, or in place of what the given one says. */
export async function saveEntry(
  draft: KnowledgeDraft,
  entry?: KnowledgeEntryRecord,
): Promise<KnowledgeEntryRecord> {
  if (!entry) return knowledgeApi.createKnowledge(draft);
  try {
    return await knowledgeApi.updateKnowledge(entry.id, draft, entry.etag);
  } catch (failure) {
    if (!isEntryConflict(failure)) throw failure;
    // The answer to an earlier attempt may have got lost: then this is what stands there.
    const newest = await knowledgeApi.getKnowledge(entry.id).catch(() => undefined);
    if (newest && isSameDraft(draftOf(newest), draft)) return newest;
    throw failure;
  }
}
