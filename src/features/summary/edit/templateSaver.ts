import { beginEditSession } from '#transport/telemetry/behaviorAnalytics.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import { inDocumentTurn } from '../documents/documentTurns.ts';
import type { SummaryDocument, SummarySection } from '../model/records.ts';
import type { Save, SaveOutcome } from './autosave.ts';
import { readNewerDocument, recordDocumentConflict } from './documentConflict.ts';
import { fullContentMarkdownTemplate } from './fullContentTemplates.ts';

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
  let templateRevision = first?.revision;
  /** What the section may say at the service: what it said last, and what was sent since without an answer. */
  let ours = [wordsOf(first)];

  function goOnFrom(nextRevision: number, template: Template): void {
    revision = nextRevision;
    templateRevision = template.revision;
    ours = [wordsOf(template)];
  }

  async function send(template: Template): Promise<SaveOutcome> {
    const versioned =
      templateRevision === undefined ? template : { ...template, revision: templateRevision };
    try {
      const answer = await save({
        document_id,
        template_id: id,
        template: versioned,
        expected_document_revision: revision,
        language,
      });
      goOnFrom(revision + 1, answer.template.template_json);
      return 'saved';
    } catch {
      ours.push(wordsOf(template));
      return outcomeOfFailure(template);
    }
  }

  async function outcomeOfFailure(template: Template): Promise<SaveOutcome> {
    const newer = await readNewerDocument({ document_id, revision }, language);
    if (!newer) return 'error';
    const current = newer.sections.find((section) => section.id === id)?.template_json;
    const words = wordsOf(current);
    if (!current || !ours.includes(words)) {
      recordDocumentConflict({ document_id, revision }, newer.revision, session);
      return 'conflict';
    }
    // Only the answer was lost, or somebody has changed another section.
    goOnFrom(newer.revision, current);
    return words === wordsOf(template) ? 'saved' : send(template);
  }

  return async (value) => {
    if (!first) return 'error';
    const template = project(first, value);
    return inDocumentTurn(document_id, () => send(template));
  };
}
