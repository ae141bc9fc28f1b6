import type { SummarySection } from '#models/summary/records.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { recordEtagConflict } from '#transport/telemetry/behaviorAnalytics.ts';
import { beginEditSession } from '#transport/telemetry/editSession.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { SaveOutcome } from '#ui/saving/saveOutcome.ts';
import { createSharedSaver } from '#ui/saving/sharedSaver.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import { fullContentMarkdownTemplate, fullContentOf } from './fullContentTemplates.ts';
import { mergeTemplates } from './mergeTemplates.ts';
import { type SectionVersion, trackSectionVersions } from './sectionVersions.ts';
import { summaryPlace, type WrittenSection } from './writtenSection.ts';

type Template = SummarySection['template_json'];

/** The part of a section that an editor changes: its main text, or the whole section. */
interface EditedPart<Value> {
  valueOf: (template: Template) => Value;
  /** Explained in `createSharedSaver`. */
  merge?: (before: Value, mine: Value, theirs: Value) => Value | undefined;
  /** Returns the section with a new value. `stored` is the version on which the value is based. */
  templateFor: (stored: Template, value: Value) => Template;
}

/** Saves a part of a section while others may change the section, too. */
function createSectionSaver<Value>(
  written: WrittenSection,
  { valueOf, merge, templateFor }: EditedPart<Value>,
) {
  const { document, section, language = '' } = written;
  const { document_id } = document;
  const saveTemplate = written.save ?? summaryDocumentsApi.updateDocumentTemplate;
  const editSession = beginEditSession();
  const newest = trackSectionVersions(written);
  // A section that its user has just entered into a form isn't stored in this revision, and may never be. With revision 0,
  // it is compared with the stored section before the first save.
  const revision = document.sections.includes(section) ? document.revision : 0;
  const { save, basis, isReplaced } = createSharedSaver<SectionVersion, Value>({
    opened: { revision, template: section.template_json },
    valueOf: ({ template }) => template && valueOf(template),
    revisionOf: (version) => version.revision,
    merge,
    async send(value, version, key) {
      const { template: saved, document_revision: next = version.revision + 1 } =
        await saveTemplate({
          document_id,
          template_id: section.id,
          template: templateFor(version.template!, value),
          expected_document_revision: version.revision,
          language,
          speakerNames: newest.speakerNames,
          idempotency_key: key,
        });
      newest.addSaved(next, { ...saved, id: section.id });
      return { revision: next, template: saved.template_json };
    },
    isOutdated: isStaleEditError,
    readNewest: newest.load,
    latest: newest.latest,
  });
  return {
    async save(value: Value): Promise<SaveOutcome> {
      const outcome = await withDocumentLock(document_id, () => save(value));
      if (outcome === 'conflict')
        recordEtagConflict(
          editSession,
          { type: 'document', id: document_id },
          String(basis()),
          String(newest.revision()),
        );
      return outcome;
    },
    // A section that the service doesn't store can't be changed by others.
    isReplaced: written.save ? undefined : isReplaced,
    place: summaryPlace(written),
  };
}

/**
 * Returns an object that saves the main text of a summary, which is Markdown. A change by another person is a conflict.
 */
export const createMainTextSaver = (written: WrittenSection) =>
  createSectionSaver(written, {
    valueOf: fullContentOf,
    templateFor: fullContentMarkdownTemplate,
  });

/** Returns an object that saves a whole section, merged with the changes of other users. */
export const createTemplateSaver = (written: WrittenSection) =>
  createSectionSaver<Template>(written, {
    valueOf: (template) => template,
    merge: mergeTemplates,
    templateFor: ({ revision }, template) => (revision ? { ...template, revision } : template),
  });
