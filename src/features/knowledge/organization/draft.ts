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

/** What is saved of a draft. */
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

/** Where a link of an entry leads. Anybody in the organisation can write one: other kinds of address could run code. */
export const safeKnowledgeSourceHref = (text = ''): string | undefined =>
  isHttpUrl(text) ? new URL(text).href : undefined;

/** The first field that keeps a draft from being saved. */
export function knowledgeDraftError(
  draft: KnowledgeDraft,
): 'title' | 'content' | 'source_uri' | undefined {
  if (!normalizeName(draft.title)) return 'title';
  if (!draft.content.trim()) return 'content';
  const lacksLink = draft.source_type === 'link' && !safeKnowledgeSourceHref(draft.source_uri);
  return lacksLink ? 'source_uri' : undefined;
}
