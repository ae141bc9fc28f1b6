import { beginEditSession } from '#transport/telemetry/behaviorAnalytics.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import { inDocumentTurn } from '../documents/documentTurns.ts';
import type { SummaryDocument, SummarySection } from '#records/summary/records.ts';
import type { Save, SaveOutcome } from './autosave.ts';
import { readNewerDocument, recordDocumentConflict } from './documentConflict.ts';
import { fullContentMarkdownTemplate } from './fullContentTemplates.ts';
import { mergeTemplates } from './mergeTemplates.ts';
import type { WordsPlace } from './wordsOnDevice.ts';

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

/** Where the words of a section are kept until they are saved. */
export const summaryPlace = ({
  document,
  language = '',
}: Pick<TemplateSaverOptions, 'document' | 'language'>): WordsPlace => ({
  kind: 'summary',
  documentId: document.document_id,
  language,
});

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

/** Saves a section of a summary again and again, each time whole and on top of the save before. */
export function createTemplateSaver({
  document: { document_id, revision: firstRevision },
  section: { id, template_json: first },
  project = fullContentMarkdownTemplate,
  language = '',
  save = summaryDocumentsApi.updateDocumentTemplate,
}: TemplateSaverOptions): Save {
  const session = beginEditSession();
  let revision = firstRevision;
  /** The section as the service has it. */
  let known = first;
  /** The section without what is written here: as it was, or as others have changed it since. */
  let others = first;
  /** What was sent since without an answer, and may have arrived. */
  let unanswered: string[] = [];

  function goOnFrom(nextRevision: number, template: Template): void {
    revision = nextRevision;
    known = template;
    unanswered = [];
  }

  function conflictWith(newest: number): SaveOutcome {
    recordDocumentConflict({ document_id, revision }, newest, session);
    return 'conflict';
  }

  async function send(mine: Template): Promise<SaveOutcome> {
    const template = merged(first, mine, others);
    if (!template) return conflictWith(revision);
    try {
      const answer = await save({
        document_id,
        template_id: id,
        template:
          known.revision === undefined ? template : { ...template, revision: known.revision },
        expected_document_revision: revision,
        language,
      });
      goOnFrom(revision + 1, answer.template.template_json);
      return 'saved';
    } catch {
      unanswered.push(wordsOf(template));
      return outcomeOfFailure(mine, wordsOf(template));
    }
  }

  async function outcomeOfFailure(mine: Template, sent: string): Promise<SaveOutcome> {
    const newer = await readNewerDocument({ document_id, revision }, language);
    if (!newer) return 'error';
    const current = newer.sections.find((section) => section.id === id)?.template_json;
    if (!current) return conflictWith(newer.revision);
    const words = wordsOf(current);
    // Otherwise only the answer was lost, or somebody has changed another section.
    if (![wordsOf(known), ...unanswered].includes(words)) {
      const changed = merged(known, others, current);
      if (!changed) return conflictWith(newer.revision);
      others = changed;
    }
    goOnFrom(newer.revision, current);
    return words === sent ? 'saved' : send(mine);
  }

  return async (value) => {
    if (!first) return 'error';
    const mine = project(first, value);
    return inDocumentTurn(document_id, () => send(mine));
  };
}
