import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import type { MomentStoreHandle } from './storeHandle.ts';

/** Returns the moment with a newer version of its summary or of a translation. */
function withNewerSummary(detail: MomentDetail, newer: SummaryDocument): MomentDetail {
  const newest = (shown: SummaryDocument): SummaryDocument => {
    const isSame = shown.document_id === newer.document_id && shown.language === newer.language;
    return isSame && shown.revision < newer.revision ? newer : shown;
  };
  return {
    ...detail,
    summary_document: detail.summary_document && newest(detail.summary_document),
    summary_documents: detail.summary_documents.map(newest),
  };
}

/** Shows a newer version of a summary in the open moment. */
export const showSummary =
  ({ set }: MomentStoreHandle) =>
  (newer: SummaryDocument): void =>
    set(({ currentDetail }) =>
      currentDetail ? { currentDetail: withNewerSummary(currentDetail, newer) } : {},
    );
