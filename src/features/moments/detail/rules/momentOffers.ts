import { editableSummarySections } from '#features/summary/edit/editableSummarySections.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';
import {
  type DetailTab,
  hasSummaryContent,
  hasTranscriptContent,
  linesAwaited,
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
  /** A colleague's is summed up, shared and filed by whoever has made it. */
  isOwn: boolean;
  /** The user may not change its words either. */
  readOnly: boolean;
}

/** What can be done with a moment as it is shown. */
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
  const hasAllLines = detail !== undefined && hasTranscriptContent(detail) && !linesAwaited(detail);
  const changesSummary = readsSummary && (canEditSummary || canRegenerate);
  return {
    isTextNote,
    speakerTranscript: detail && !isTextNote ? speakerTranscriptOf(detail) : undefined,
    canEditSummary,
    canEditTranscript,
    canRegenerate,
    isSummaryOutdated: detail !== undefined && isSummaryOutdated(detail),
    readsTranscript,
    changesSummary,
    changesSomething: changesSummary || (readsTranscript && canEditTranscript),
    /** The text on the screen is whole, and can be taken along as it looks. */
    canCapture: readsSummary || (!processing && readsTranscript && hasAllLines),
  };
}
