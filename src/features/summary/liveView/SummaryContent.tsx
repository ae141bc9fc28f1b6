/*
 * Passes the evidence of a shown summary down through context and renders the summary's blocks
 * inside it, so that components below can look up transcript lines without getting them as props.
 */
import { useMemo } from 'react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { cn } from '#ui/base/cn.ts';
import { LiveSummaryBlocks } from './LiveSummaryBlocks.tsx';
import { LiveSegmentEvidenceContext } from './segmentEvidence.ts';
import type { ShownLiveSummary } from './useLiveSummary.ts';

interface SummaryContentProps {
  shown: ShownLiveSummary;
  onJumpToSegment?: (segmentId: string) => void;
}

/** Shows a live summary, and gives its blocks access to the transcript lines that they refer to. */
export function SummaryContent({ shown, onJumpToSegment }: SummaryContentProps) {
  const { blocks, markdown, displayed, evidence } = shown;
  // Serializing the blocks lets their text count as well as the Markdown. Without the memo, each
  // render would serialize and scan the whole summary again.
  const japanese = useMemo(() => isJapanese(markdown + JSON.stringify(blocks)), [markdown, blocks]);
  return (
    <LiveSegmentEvidenceContext value={evidence}>
      <div className={cn('contents', japanese && 'vl-japanese')}>
        <LiveSummaryBlocks
          blocks={blocks}
          markdown={markdown}
          annotation={displayed.markdown_identity}
          onJumpToSegment={onJumpToSegment}
        />
      </div>
    </LiveSegmentEvidenceContext>
  );
}
