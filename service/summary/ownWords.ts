import { TemplateOrigin } from '#schema/agent/summary/v1/document_pb.ts';
import type { Collections } from '../collections.ts';
import { documentKeys } from './results.ts';
import { sectionTexts } from './sectionTexts.ts';

/** What people have written into the summary of a run: all else in it was said. */
export function ownWords({ runs, documents }: Collections, uid: number, runId: string): string[] {
  const run = runs.find(uid, runId);
  const keys = run?.documentRevision ? documentKeys(run) : [];
  const sections = keys.flatMap((key) => documents.find(uid, key)?.templates ?? []);
  return sections
    .filter(({ origin }) => origin === TemplateOrigin.USER_EDITED)
    .flatMap(sectionTexts);
}
