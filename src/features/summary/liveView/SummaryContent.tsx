import { LiveSummaryBlocks } from './LiveSummaryBlocks.tsx';
import { LiveSegmentEvidenceContext } from './segmentEvidence.ts';
import type { ShownLiveSummary } from './useLiveSummary.ts';

interface SummaryContentProps {
  shown: ShownLiveSummary;
  onJumpToSegment?: (segmentId: string) => void;
}

/** The summary itself, with the lines at hand that it refers to. */
export const SummaryContent = ({ shown, onJumpToSegment }: SummaryContentProps) => (
  <LiveSegmentEvidenceContext value={shown.evidence}>
    <LiveSummaryBlocks
      blocks={shown.blocks}
      markdown={shown.markdown}
      annotation={shown.displayed.markdown_identity}
      onJumpToSegment={onJumpToSegment}
    />
  </LiveSegmentEvidenceContext>
);
