import type { MomentTextPlace } from '#models/moments/momentTextPlace.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import type { WordsPlace } from '#ui/saving/storedDraft.ts';
import type { summaryDocumentsApi } from '../documents/api.ts';

export type SaveTemplate = (
  update: Parameters<typeof summaryDocumentsApi.updateDocumentTemplate>[0],
) => Promise<{ template: SummarySection; document_revision?: number }>;

/** A section that the user edits, and how it is saved. */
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
