/*
 * Carries corrections of a transcript over to the stored summaries of its run, in all languages.
 * Sections are compared by identity to find out whether anything changed, and only then are
 * documents and run written with a common new revision.
 */
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson, toJson } from '#schema/runtime.ts';
import type { Collections } from '../collections.ts';
import { documentKeys } from './results.ts';
import { withoutMark } from './summarize.ts';

/** A section with corrected lines where it quotes them. Where they name people has changed, too. */
function withLines(section: SummarizeTemplate, corrected: ReadonlyMap<string, string>) {
  const json = JSON.stringify(toJson(SummarizeTemplateSchema, section));
  const quoted = JSON.stringify(JSON.parse(json), (name, value: unknown) => {
    // Only a text that equals a whole old line is replaced. Ids are left alone even if they match.
    const now = typeof value === 'string' && !/id$/i.test(name) && corrected.get(value);
    return now || value;
  });
  // Returning the same object is how the caller recognizes an unchanged section.
  if (quoted === json) return section;
  const plain = JSON.parse(quoted, (name, value: unknown) =>
    name.startsWith('annotated') ? undefined : value,
  );
  return fromJson(SummarizeTemplateSchema, plain);
}

/** Lets the summary of a run quote the lines that were corrected in its transcript. Nobody has edited it with that. */
export function quoteAnew(
  { runs, documents }: Collections,
  uid: number,
  runId: string,
  lines: ReadonlyMap<string, string | undefined>,
): void {
  const run = runs.find(uid, runId);
  if (!run) return;
  // A section may quote a line with or without its mark, so both forms are mapped. Lines without a
  // new text are left out.
  const corrected = new Map(
    [...lines].flatMap(([old, now]) =>
      now ? [[old, now] as const, [withoutMark(old), withoutMark(now)] as const] : [],
    ),
  );
  const written = documentKeys(run).flatMap((key) => {
    // Some keys have no document: saveSummary also lists the main language, whose text is stored
    // under the document id alone.
    const document = documents.find(uid, key);
    const templates = document?.templates.map((section) => withLines(section, corrected));
    return document && templates ? { key, document, templates } : [];
  });
  const isQuoting = written.some(({ document, templates }) =>
    templates.some((section, place) => section !== document.templates[place]),
  );
  if (!isQuoting) return;
  // Unchanged translations get the new number too, so that they still match the run. updatedAt
  // stays as it is, so isEditedSince doesn't take this for an edit.
  const documentRevision = run.documentRevision + 1n;
  for (const { key, document, templates } of written)
    documents.put(uid, key, { ...document, templates, revision: documentRevision });
  runs.put(uid, runId, { ...run, documentRevision });
}
