import { editableSummarySections } from '#features/summary/edit/editableSummarySections.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';
import {
  type DetailTab,
  hasSummaryContent,
  hasTranscriptContent,
  areLinesLoading,
  speakerTranscriptOf,
} from './content.ts';
import {
  canEditMomentTranscript,
  canRegenerateMomentSummary,
  isSummaryOutdated,
} from './summaryActions.ts';

interface MomentInView {
  detail?: MomentDetail;
  capabilities?: SummaryCapabilities;
  tab: DetailTab;
  processing: boolean;
  recordingInProgress: boolean;
  editsTranscript: boolean;
  /**
   * Whether the user has created the moment. Only its creator can summarize a moment, share it or put it into a folder.
   */
  isOwn: boolean;
  /** Set when the user can't edit the text of the moment. */
  readOnly: boolean;
}

/** Returns which actions the user can take on the moment in the open tab. */
export function momentOffers({
  detail,
  capabilities,
  tab,
  processing,
  recordingInProgress,
  editsTranscript,
  isOwn,
  readOnly,
}: MomentInView) {
  const isTextNote = detail !== undefined && isTextSourcedDetail(detail);
  const canEditSummary = !readOnly && editableSummarySections(detail?.summary_document).length > 0;
  const canEditTranscript =
    !readOnly && canEditMomentTranscript(detail, capabilities, processing, recordingInProgress);
  const canRegenerate =
    isOwn && detail !== undefined && canRegenerateMomentSummary(detail, capabilities);
  const readsSummary =
    tab === 'summary' && !processing && detail !== undefined && hasSummaryContent(detail);
  const readsTranscript = tab === 'transcript' && !editsTranscript;
  const hasAllLines =
    detail !== undefined && hasTranscriptContent(detail) && !areLinesLoading(detail);
  const canChangeShownSummary = readsSummary && (canEditSummary || canRegenerate);
  return {
    isTextNote,
    speakerTranscript: detail && !isTextNote ? speakerTranscriptOf(detail) : undefined,
    canEditSummary,
    canEditTranscript,
    canRegenerate,
    isSummaryOutdated: detail !== undefined && isSummaryOutdated(detail),
    readsTranscript,
    canChangeShownSummary,
    canChangeShownText: canChangeShownSummary || (tab === 'transcript' && canEditTranscript),
    /** Whether the open tab shows its complete text, so that it can be exported as a picture or PDF. */
    canCapture: readsSummary || (!processing && readsTranscript && hasAllLines),
  };
}
