import type { SummaryDocument } from '#models/summary/records.ts';
import type { MomentStoreHandle } from './access.ts';

/** Shows a newer version of the open summary, or of one of its translations. */
export const showSummary =
  ({ set }: MomentStoreHandle) =>
  (newer: SummaryDocument): void =>
    set(({ currentDetail: detail }) => {
      if (!detail) return {};
      const newest = (shown: SummaryDocument): SummaryDocument => {
        const isSame = shown.document_id === newer.document_id && shown.language === newer.language;
        return isSame && shown.revision < newer.revision ? newer : shown;
      };
      return {
        currentDetail: {
          ...detail,
          summary_document: detail.summary_document && newest(detail.summary_document),
          summary_documents: detail.summary_documents.map(newest),
        },
      };
    });
