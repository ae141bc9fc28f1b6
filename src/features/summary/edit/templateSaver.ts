import { beginEditSession } from '#transport/telemetry/editSession.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { recordEtagConflict } from '#transport/telemetry/behaviorAnalytics.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import type { SaveOutcome } from '#ui/saving/saveOutcome.ts';
import type { Merge } from '#ui/saving/mergeLists.ts';
import { saveBesideOthers } from '#ui/saving/saveBesideOthers.ts';
import { createSharedSaver } from '#ui/saving/sharedSaver.ts';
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

/** The part of a section that an editor changes: its main text, or the whole section. */
interface EditedPart<Value> {
  valueOf: (template: Template) => Value;
  /** Returns the section with a new value. `stored` is the version on which the value is based. */
  templateFor: (stored: Template, value: Value) => Template;
}

/** Saves a part of a section while others may change the section, too. */
function createSectionSaver<Value>(
  written: WrittenSection,
  { valueOf, templateFor }: EditedPart<Value>,
) {
  const { document, section, language = '' } = written;
  const { document_id } = document;
  const saveTemplate = written.save ?? summaryDocumentsApi.updateDocumentTemplate;
  const editSession = beginEditSession();
  const newest = followDocument(written);
  const { save, readChanges, basis, known } = createSharedSaver<Version, Value, Template>({
    opened: { revision: document.revision, template: section.template_json },
    valueOf: ({ template }) => template && valueOf(template),
    revisionOf: ({ revision }) => revision,
    changeFor: ({ template = section.template_json }, value) => templateFor(template, value),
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
    save: (value: Value) => inTurn(() => save(value)),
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
    valueOf: fullContentOf,
    templateFor: fullContentMarkdownTemplate,
  });

const wholeSection: EditedPart<Template> = {
  valueOf: (template) => template,
  templateFor: ({ revision }, template) => (revision ? { ...template, revision } : template),
};

const mergeSections: Merge<Template> = (...versions) => {
  try {
    return mergeTemplates(...versions);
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
    const outcome = await save(template);
    if (outcome === 'conflict') onConflict();
    return outcome;
  };
}
