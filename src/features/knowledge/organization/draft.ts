import { isHttpUrl } from '#base/isHttpUrl.ts';
import { normalizeName } from '#base/normalizeName.ts';
import type { KnowledgeDraft, KnowledgeEntryRecord } from './calls.ts';

export const emptyDraft: KnowledgeDraft = {
  title: '',
  content: '',
  source_type: 'manual',
  visibility: 'organization',
};

export const draftOf = ({
  title,
  content,
  source_type,
  source_uri,
  visibility,
}: KnowledgeEntryRecord): KnowledgeDraft => ({
  title,
  content,
  source_type,
  source_uri,
  visibility,
});

/** Returns a draft as it is saved, without spaces at the beginning and end. */
export const trimmedDraft = (draft: KnowledgeDraft): KnowledgeDraft => ({
  ...draft,
  title: normalizeName(draft.title),
  content: draft.content.trim(),
  source_uri: draft.source_uri?.trim() || undefined,
});

export const isSameDraft = (one: KnowledgeDraft, other: KnowledgeDraft): boolean =>
  (Object.keys({ ...one, ...other }) as (keyof KnowledgeDraft)[]).every(
    (name) => one[name] === other[name],
  );

/**
 * Returns the link to the source of an entry, or undefined if the source is no web address. Other links could run code.
 */
export const safeKnowledgeSourceHref = (text = ''): string | undefined =>
  isHttpUrl(text) ? new URL(text).href : undefined;

export type CheckedField = 'title' | 'content' | 'source_uri';

/** Returns the first invalid field of a draft, or undefined if the draft can be saved. */
export function knowledgeDraftError(draft: KnowledgeDraft): CheckedField | undefined {
  if (!normalizeName(draft.title)) return 'title';
  if (!draft.content.trim()) return 'content';
  const lacksLink = draft.source_type === 'link' && !safeKnowledgeSourceHref(draft.source_uri);
  return lacksLink ? 'source_uri' : undefined;
}
