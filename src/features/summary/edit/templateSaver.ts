import { beginEditSession } from '#transport/telemetry/editSession.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { recordEtagConflict } from '#transport/telemetry/behaviorAnalytics.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import type { SaveValue } from '#ui/saving/autosave.ts';
import type { MergeTexts } from '#ui/saving/mergeLists.ts';
import { saveBesideOthers } from '#ui/saving/saveBesideOthers.ts';
import { createSharedTextSaver } from '#ui/saving/sharedTextSaver.ts';
import { fullContentMarkdownTemplate, fullContentOf } from './fullContentTemplates.ts';
import { mergeTemplates } from './mergeTemplates.ts';
import type { WordsPlace } from '#ui/saving/storedDraft.ts';

type Template = SummarySection['template_json'];

/**
 * Makes the section to send out of the one that the editing began with, and of what was written since. `null` deletes
 * the section.
 */
export type ProjectTemplate = (template: Template, value: string) => Template | null;

export type SaveTemplate = (
  update: Parameters<typeof summaryDocumentsApi.updateDocumentTemplate>[0],
) => Promise<{ template: SummarySection; document_revision?: number }>;

export interface WrittenSection {
  document: SummaryDocument;
  section: SummarySection;
  /** Of a translation; empty for the document in its own language. */
  language?: string;
  save?: SaveTemplate;
  /** Takes the document as it is after a save, or as others have changed it. */
  onNewer?: (document: SummaryDocument) => void;
}

/** Where the words of a section are kept until the service has them; nowhere for one that it does not store. */
export const summaryPlace = ({
  document: { document_id: documentId },
  section,
  language = '',
  save,
}: WrittenSection): WordsPlace | undefined =>
  save ? undefined : { kind: 'summary', documentId, sectionId: section.id, language };

interface Version {
  /** Of the document. */
  revision: number;
  /** The section, if the document still has it. */
  template?: Template;
}

interface SectionText {
  textOf: (template: Template) => string;
  templateFor: ProjectTemplate;
}

/** Saves a text into a section of a summary while others may write there, too. */
function createSectionSaver(written: WrittenSection, { textOf, templateFor }: SectionText) {
  const { document, section, language = '', onNewer = () => {} } = written;
  const { document_id } = document;
  const saveTemplate = written.save ?? summaryDocumentsApi.updateDocumentTemplate;
  const session = beginEditSession();
  let newest = document;
  function learn(next: SummaryDocument): void {
    newest = next;
    onNewer(next);
  }
  /** What others have saved in between is read with the next conflict. */
  function learnSaved(revision: number, saved: SummarySection): void {
    if (revision !== newest.revision + 1) return;
    const sections = newest.sections.map((each) => (each.id === section.id ? saved : each));
    learn({ ...newest, revision, sections });
  }
  async function remove(revision: number, key: string): Promise<Version> {
    await summaryDocumentsApi.deleteDocumentTemplate(document_id, section.id, revision, key);
    const sections = newest.sections.filter(({ id }) => id !== section.id);
    if (revision === newest.revision) learn({ ...newest, revision: revision + 1, sections });
    return { revision: revision + 1 };
  }
  const { save, readChanges, basis, known } = createSharedTextSaver<Version, Template | null>({
    opened: { revision: document.revision, template: section.template_json },
    textOf: ({ template }) => template && textOf(template),
    revisionOf: ({ revision }) => revision,
    changeFor: ({ template = section.template_json }, text) => templateFor(template, text),
    async send(template, { revision }, key) {
      if (!template) return remove(revision, key);
      const { template: saved, document_revision: next = revision + 1 } = await saveTemplate({
        document_id,
        template_id: section.id,
        template,
        expected_document_revision: revision,
        language,
        idempotency_key: key,
      });
      learnSaved(next, { ...saved, id: section.id });
      return { revision: next, template: saved.template_json };
    },
    isOutdated: isStaleEditError,
    async readNewest(signal) {
      learn(await summaryDocumentsApi.getSummaryDocument(document_id, language, signal));
      const { revision, sections } = newest;
      return { revision, template: sections.find(({ id }) => id === section.id)?.template_json };
    },
  });
  const inTurn = <Result>(work: () => Promise<Result>) => withDocumentLock(document_id, work);
  return {
    save: (text: string) => inTurn(() => save(text)),
    known,
    // One that is saved elsewhere has only one writer.
    readChanges: written.save
      ? undefined
      : (signal: AbortSignal) => inTurn(() => readChanges(signal)),
    onConflict: () =>
      recordEtagConflict(
        session,
        { type: 'document', id: document_id },
        String(basis()),
        String(newest.revision),
      ),
    place: summaryPlace(written),
  };
}

/** Saves the main text of a summary. */
export const createMainTextSaver = (written: WrittenSection) =>
  createSectionSaver(written, {
    textOf: fullContentOf,
    templateFor: fullContentMarkdownTemplate,
  });

const mergeSections: MergeTexts = (...texts) => {
  const [before, mine, theirs] = texts.map((text): Template => JSON.parse(text));
  try {
    return JSON.stringify(mergeTemplates(before!, mine!, theirs!));
  } catch {
    return undefined;
  }
};

export interface WrittenTemplate extends WrittenSection {
  project: ProjectTemplate;
}

/**
 * Saves a section whole. What others change in it is not shown to its writer, who goes on with the section as it was
 * opened: `project` puts into that what was written since.
 */
export function createTemplateSaver({ project, ...written }: WrittenTemplate): SaveValue {
  const opened = written.section.template_json;
  const { onConflict, ...saver } = createSectionSaver(written, {
    textOf: (template) => JSON.stringify(template),
    templateFor: ({ revision }, text) =>
      text === 'null' ? null : { ...JSON.parse(text), ...(revision ? { revision } : {}) },
  });
  const save = saveBesideOthers(saver, mergeSections);
  return async (value) => {
    const outcome = await save(JSON.stringify(project(opened, value)));
    if (outcome === 'conflict') onConflict();
    return outcome;
  };
}
