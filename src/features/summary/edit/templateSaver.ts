import { beginEditSession, type BehaviorEditSession } from '#transport/telemetry/editSession.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { recordEtagConflict } from '#transport/telemetry/behaviorAnalytics.ts';
import type { SaveValue } from '#ui/saving/autosave.ts';
import { saveBesideOthers } from '#ui/saving/saveBesideOthers.ts';
import { fullContentMarkdownTemplate } from './fullContentTemplates.ts';
import { mergeTemplates } from './mergeTemplates.ts';
import type { WordsPlace } from '#ui/saving/storedDraft.ts';

type KnownDocument = Pick<SummaryDocument, 'document_id' | 'revision'>;

/** The document as it is now, if somebody has changed it. One that cannot be read counts as unchanged. */
async function readNewerDocument(
  { document_id, revision }: KnownDocument,
  language?: string,
): Promise<SummaryDocument | undefined> {
  try {
    const current = await summaryDocumentsApi.getSummaryDocument(document_id, language);
    return current.revision === revision ? undefined : current;
  } catch {
    return undefined;
  }
}

function recordDocumentConflict(
  { document_id: id, revision }: KnownDocument,
  observed: number,
  session: BehaviorEditSession,
): void {
  recordEtagConflict(session, { type: 'document', id }, String(revision), String(observed));
}

type Template = SummarySection['template_json'];

/** Makes the section to send out of the one that the editing began with, and of what was written since. */
export type ProjectTemplate = (template: Template, value: string) => Template;

export type SaveTemplate = (
  update: Parameters<typeof summaryDocumentsApi.updateDocumentTemplate>[0],
) => Promise<{ template: SummarySection }>;

export interface TemplateSaverOptions {
  document: SummaryDocument;
  section: SummarySection;
  project?: ProjectTemplate;
  /** Of a translation; empty for the document in its own language. */
  language?: string;
  save?: SaveTemplate;
}

/** Where the words of a section are kept until the service has them; nowhere for one that it does not store. */
export const summaryPlace = ({
  document: { document_id: documentId },
  section,
  language = '',
  save,
}: TemplateSaverOptions): WordsPlace | undefined =>
  save ? undefined : { kind: 'summary', documentId, sectionId: section.id, language };

function merged(before: Template, mine: Template, theirs: Template): Template | undefined {
  try {
    return mergeTemplates(before, mine, theirs);
  } catch {
    return undefined;
  }
}

const setByService = /^(revision|origin|lastEditedAt|needsReview|annotated.*)$/;

/** What a section says, whoever wrote it and when. */
const wordsOf = (template?: Template): string =>
  JSON.stringify(template, (key, value: unknown) => (setByService.test(key) ? undefined : value));

interface Version {
  /** Of the document. */
  revision: number;
  /** The section as the service has it, if it still does. */
  template?: Template;
  /** The section without what is written here: as it was, or as others have changed it since. */
  others: Template;
}

/** Saves a section of a summary, each time whole, while others may write there, too. */
export function createTemplateSaver({
  document: { document_id, revision: firstRevision },
  section: { id, template_json: first },
  project = fullContentMarkdownTemplate,
  language = '',
  save: saveTemplate = summaryDocumentsApi.updateDocumentTemplate,
}: TemplateSaverOptions): SaveValue {
  const session = beginEditSession();
  const save = saveBesideOthers<Version, Template>({
    opened: { revision: firstRevision, template: first, others: first },
    changeFor: ({ others }, value) => merged(first, project(first, value), others),
    async send(template, version) {
      // After a lost answer it is there already.
      if (wordsOf(template) === wordsOf(version.template)) return version;
      const known = version.template?.revision;
      const answer = await saveTemplate({
        document_id,
        template_id: id,
        template: known === undefined ? template : { ...template, revision: known },
        expected_document_revision: version.revision,
        language,
      });
      // The words are those that were sent: a repeated save is answered with what others have made of them by then.
      const saved = { ...template, revision: answer.template.template_json?.revision };
      return { ...version, revision: version.revision + 1, template: saved };
    },
    async readNewer({ revision, others }) {
      const newer = await readNewerDocument({ document_id, revision }, language);
      const template = newer?.sections.find((section) => section.id === id)?.template_json;
      return newer && { revision: newer.revision, template, others };
    },
    isMadeBy: (template, newer) => wordsOf(template) === wordsOf(newer.template),
    goOnFrom(newer, { template, others }) {
      // Somebody has changed another section.
      if (wordsOf(newer.template) === wordsOf(template)) return newer;
      const changed = template && newer.template && merged(template, others, newer.template);
      return changed && { ...newer, others: changed };
    },
    onConflict: ({ revision }, newer) =>
      recordDocumentConflict({ document_id, revision }, newer.revision, session),
  });
  return async (value) => {
    if (!first) return 'error';
    return withDocumentLock(document_id, () => save(value));
  };
}
