import { type Timestamp, timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import {
  type SummarizeDocument,
  SummarizeDocumentSchema,
  TemplateOrigin,
} from '#schema/agent/summary/v1/document_pb.ts';
import { RealtimeFinalizationState, type Run } from '#schema/agent/summary/v1/run_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { create } from '#schema/runtime.ts';
import type { Collections } from '../collections.ts';
import type { Section } from './section.ts';

interface WrittenSummary {
  title: string;
  language: string;
  sections: Section[];
}

/** Returns the sections of a new summary, with their ids. */
export const templatesOf = (sections: Section[]) =>
  sections.map((section, index) => ({
    ...section,
    templateId: `section-${index + 1}`,
    revision: 1n,
    origin: TemplateOrigin.GENERATED,
  }));

/** Returns the key under which a translation of a summary is stored. */
export const translationKey = (documentId: string, language: string) => `${documentId}/${language}`;

/** Returns the keys of a run's summary in all its languages. */
export const documentKeys = ({ documentId, outputLanguages }: Run): string[] => [
  documentId,
  ...outputLanguages.map((language) => translationKey(documentId, language)),
];

/**
 * Returns the summary in one language. Sections that were corrected only in another language are returned in that
 * language.
 */
export function withCorrections(
  { documents }: Collections,
  uid: number,
  summary: SummarizeDocument,
) {
  const { documentId } = summary;
  const translations = documents.under(translationKey(documentId, ''));
  const corrections = [documents.get(uid, documentId), ...translations]
    .flatMap(({ templates }) => templates)
    .filter(({ origin, needsReview }) => origin === TemplateOrigin.USER_EDITED && !needsReview);
  const templates = summary.templates.map(
    (section) =>
      (section.needsReview &&
        corrections.find(({ templateId }) => templateId === section.templateId)) ||
      section,
  );
  return { ...summary, templates };
}

/** Returns the run as completed at the given time. */
export const completed = (run: Run, at = timestampNow()): Run => ({
  ...run,
  status: RunStatus.COMPLETED,
  realtimeFinalization: run.realtimeFinalization && {
    ...run.realtimeFinalization,
    state: RealtimeFinalizationState.FINISHED,
  },
  progress: undefined,
  finishedAt: at,
  updatedAt: at,
});

export const isEditedSince = ({ updatedAt }: SummarizeDocument, time: Timestamp) =>
  timestampMs(updatedAt!) > timestampMs(time);

/** Marks a summary for review. Used when a new summary must not replace the corrections of the user. */
export function askForReview({ documents, runs }: Collections, uid: number, run: Run) {
  const revision = run.documentRevision + 1n;
  for (const key of documentKeys(run)) {
    const written = documents.find(uid, key);
    if (!written) continue;
    // Don't mark corrected sections. Otherwise guests would read them in another language.
    const templates = written.templates.map((section) =>
      section.origin === TemplateOrigin.USER_EDITED ? section : { ...section, needsReview: true },
    );
    documents.put(uid, key, { ...written, templates, revision });
  }
  runs.put(uid, run.runId, { ...run, documentRevision: revision });
}

/** Deletes the summary of a run in all languages. */
export function deleteSummary({ documents }: Collections, uid: number, run: Run) {
  for (const key of documentKeys(run)) documents.delete(uid, key);
}

/** Stores the summary of a run, and completes the run. */
export function saveSummary(
  collections: Collections,
  uid: number,
  runId: string,
  summary: WrittenSummary,
  at: Timestamp = timestampNow(),
  translations: WrittenSummary[] = [],
) {
  const { documents, runs } = collections;
  const run = runs.get(uid, runId);
  const { documentId, speakerMapRevision } = run;
  const revision = run.documentRevision + 1n;
  const write = ({ title, language, sections }: WrittenSummary) =>
    create(SummarizeDocumentSchema, {
      documentId,
      title,
      language,
      templates: templatesOf(sections),
      revision,
      generatedAt: at,
      updatedAt: at,
      speakerMapRevision,
    });
  // Translations of the previous summary are outdated.
  deleteSummary(collections, uid, run);
  // The main document has an empty language. Only translations name theirs.
  documents.put(uid, documentId, write({ ...summary, language: '' }));
  for (const translation of translations)
    documents.put(uid, translationKey(documentId, translation.language), write(translation));
  const outputLanguages = [summary, ...translations].map(({ language }) => language);
  const written = { ...run, title: summary.title, documentRevision: revision, outputLanguages };
  runs.put(uid, runId, completed(written, at));
}
