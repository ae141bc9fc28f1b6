import { beginEditSession } from '#transport/telemetry/editSession.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { recordEtagConflict } from '#transport/telemetry/behaviorAnalytics.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import type { SaveOutcome } from '#ui/saving/saveOutcome.ts';
import type { MergeTexts } from '#ui/saving/mergeLists.ts';
import { saveBesideOthers } from '#ui/saving/saveBesideOthers.ts';
import { createSharedTextSaver } from '#ui/saving/sharedTextSaver.ts';
import { fullContentMarkdownTemplate, fullContentOf } from './fullContentTemplates.ts';
import { mergeTemplates } from './mergeTemplates.ts';
import type { MomentTextPlace } from '#models/moments/momentTextPlace.ts';
import type { WordsPlace } from '#ui/saving/storedDraft.ts';

type Template = SummarySection['template_json'];

export type SaveTemplate = (
  update: Parameters<typeof summaryDocumentsApi.updateDocumentTemplate>[0],
) => Promise<{ template: SummarySection; document_revision?: number }>;

export interface WrittenSection {
  document: SummaryDocument;
  section: SummarySection;
  /** Language of a translation. Empty for the original document. */
  language?: string;
  save?: SaveTemplate;
  /** Called with the new document after a save, or after loading the changes of others. */
  onNewer?: (document: SummaryDocument) => void;
  /** Returns the summary that the page shows. It may be newer than `document`, or another summary. */
  shownDocument?: () => SummaryDocument | undefined;
}

/**
 * Returns the place where this device keeps unsaved text of a section. Returns `null` if the service doesn't
 * store the section.
 */
export const summaryPlace = ({
  document: { document_id: documentId },
  section,
  language = '',
  save,
}: WrittenSection): WordsPlace | null =>
  save
    ? null
    : ({ kind: 'summary', documentId, sectionId: section.id, language } satisfies MomentTextPlace);

interface Version {
  /** Revision of the document. */
  revision: number;
  /** Undefined if the section was deleted. */
  template?: Template;
}

/** Keeps the newest known version of a summary, and passes each new version to the page. */
function followDocument({
  document,
  section,
  language,
  onNewer = () => {},
  shownDocument = () => document,
}: WrittenSection) {
  let newest = document;
  const version = (): Version => ({
    revision: newest.revision,
    template: newest.sections.find(({ id }) => id === section.id)?.template_json,
  });
  function setNewest(next: SummaryDocument): void {
    newest = next;
    onNewer(next);
  }
  return {
    revision: () => newest.revision,
    /** Adds a saved section, unless other users have changed the document in between. */
    addSaved(revision: number, saved: SummarySection): void {
      if (revision !== newest.revision + 1) return;
      const sections = newest.sections.map((each) => (each.id === section.id ? saved : each));
      setNewest({ ...newest, revision, sections });
    },
    async load(signal?: AbortSignal): Promise<Version> {
      const { document_id } = document;
      setNewest(await summaryDocumentsApi.getSummaryDocument(document_id, language, signal));
      return version();
    },
    latest(): Version {
      const shown = shownDocument();
      const isSame =
        shown?.document_id === document.document_id && shown.language === document.language;
      if (isSame && shown.revision > newest.revision) newest = shown;
      return version();
    },
  };
}

/** Converts a section to the text that is saved, and back. */
interface TextFormat {
  textOf: (template: Template) => string;
  /** Returns the section with a new text. `stored` is the version on which the text is based. */
  templateFor: (stored: Template, text: string) => Template;
}

/** Saves a text in a section of a summary while others may change the section, too. */
function createSectionSaver(written: WrittenSection, { textOf, templateFor }: TextFormat) {
  const { document, section, language = '' } = written;
  const { document_id } = document;
  const saveTemplate = written.save ?? summaryDocumentsApi.updateDocumentTemplate;
  const editSession = beginEditSession();
  const newest = followDocument(written);
  const { save, readChanges, basis, known } = createSharedTextSaver<Version, Template>({
    opened: { revision: document.revision, template: section.template_json },
    textOf: ({ template }) => template && textOf(template),
    revisionOf: ({ revision }) => revision,
    changeFor: ({ template = section.template_json }, text) => templateFor(template, text),
    async send(template, { revision }, key) {
      const { template: saved, document_revision: next = revision + 1 } = await saveTemplate({
        document_id,
        template_id: section.id,
        template,
        expected_document_revision: revision,
        language,
        idempotency_key: key,
      });
      newest.addSaved(next, { ...saved, id: section.id });
      return { revision: next, template: saved.template_json };
    },
    isOutdated: isStaleEditError,
    readNewest: newest.load,
    latest: newest.latest,
  });
  const inTurn = <Result>(work: () => Promise<Result>) => withDocumentLock(document_id, work);
  return {
    save: (text: string) => inTurn(() => save(text)),
    known,
    // A section that the service doesn't store can't be changed by others.
    readChanges: written.save
      ? undefined
      : (signal: AbortSignal) => inTurn(() => readChanges(signal)),
    onConflict: () =>
      recordEtagConflict(
        editSession,
        { type: 'document', id: document_id },
        String(basis()),
        String(newest.revision()),
      ),
    place: summaryPlace(written),
  };
}

/** Returns an object that saves the main text of a summary, which is Markdown. */
export const createMainTextSaver = (written: WrittenSection) =>
  createSectionSaver(written, {
    textOf: fullContentOf,
    templateFor: fullContentMarkdownTemplate,
  });

const wholeSection: TextFormat = {
  textOf: (template) => JSON.stringify(template),
  templateFor: ({ revision }, text) => ({
    ...JSON.parse(text),
    ...(revision ? { revision } : {}),
  }),
};

const mergeSections: MergeTexts = (...texts) => {
  const [before, mine, theirs] = texts.map((text): Template => JSON.parse(text));
  try {
    return JSON.stringify(mergeTemplates(before!, mine!, theirs!));
  } catch {
    return undefined;
  }
};

/** Returns a function that saves a whole section, merged with the changes of other users. */
export function createTemplateSaver(
  written: WrittenSection,
): (template: Template) => Promise<SaveOutcome> {
  const { onConflict, ...saver } = createSectionSaver(written, wholeSection);
  const save = saveBesideOthers(saver, mergeSections);
  return async (template) => {
    const outcome = await save(JSON.stringify(template));
    if (outcome === 'conflict') onConflict();
    return outcome;
  };
}
