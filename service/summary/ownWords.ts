import { TemplateOrigin } from '#schema/agent/summary/v1/document_pb.ts';
import { type Collections, runIdOf } from '../collections.ts';
import { documentKeys } from './results.ts';
import { sectionTexts } from './sectionTexts.ts';

/**
 * Returns the texts that people have written into the summary of a moment. All other texts in the summary come from the
 * transcript.
 */
export function ownWords(
  { runs, documents }: Collections,
  uid: number,
  momentId: bigint,
): string[] {
  const run = runs.find(uid, runIdOf(momentId));
  const keys = run?.documentRevision ? documentKeys(run) : [];
  const sections = keys.flatMap((key) => documents.find(uid, key)?.templates ?? []);
  return sections
    .filter(({ origin }) => origin === TemplateOrigin.USER_EDITED)
    .flatMap((section) => [section.title, ...sectionTexts(section)]);
}
