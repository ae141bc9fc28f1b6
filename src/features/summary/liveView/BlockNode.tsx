import { memo, useContext } from 'react';
import { AnnotatedInlineText } from '../text/AnnotatedInlineText.tsx';
import { AnnotatedMarkdown } from '../text/AnnotatedMarkdown.tsx';
import { InlineSummaryText } from '../text/InlineSummaryText.tsx';
import { isPlainParagraph } from '../text/isPlainText.ts';
import { plainContentOf, repairBoldSpacing, splitLabelledList } from './blockText.ts';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import { blockMentionIdentity } from '#models/liveSummary/speakers.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { formatClock } from '#i18n/formatClock.ts';
import { EvidencePopover } from '../evidence/EvidencePopover.tsx';
import { LiveSegmentEvidenceContext } from './segmentEvidence.ts';
import { StructuredBlock } from './StructuredBlock.tsx';
import { parseLiveSummaryStructuredContent } from './structuredContent.ts';

interface LinesProps {
  lines: LiveTranscriptSegment[];
  onJumpToSegment: (segmentId: string) => void;
}

/** Renders again only if one of its own lines changes, and not with each new line of the transcript. */
const Lines = memo(
  ({ lines, onJumpToSegment }: LinesProps) => (
    <EvidencePopover
      sources={lines.map(({ text, speaker = '' }) => ({ text, speaker }))}
      locationLabels={lines.map(({ start_ms }) =>
        start_ms === undefined ? '' : formatClock(start_ms / 1000),
      )}
      onJumpSource={(index) => onJumpToSegment(lines[index]!.segment_id!)}
    />
  ),
  (before, after) =>
    before.onJumpToSegment === after.onJumpToSegment &&
    before.lines.length === after.lines.length &&
    before.lines.every((line, index) => line === after.lines[index]),
);

interface BlockEvidenceProps {
  segmentIds: readonly string[];
  onJumpToSegment: (segmentId: string) => void;
}

/** Shows a button for the evidence of a block. Leaves out lines that aren't in the transcript yet. */
function BlockEvidence({ segmentIds, onJumpToSegment }: BlockEvidenceProps) {
  const linesById = useContext(LiveSegmentEvidenceContext);
  const lines = [...new Set(segmentIds)].flatMap((id) => {
    const line = linesById.get(id);
    return line?.text.trim() ? [line] : [];
  });
  if (lines.length === 0) return null;
  return <Lines lines={lines} onJumpToSegment={onJumpToSegment} />;
}

const Inline = ({ text }: { text: string }) => <InlineSummaryText text={repairBoldSpacing(text)} />;

function BlockText({ block }: { block: LiveSummaryBlock }) {
  const plain = plainContentOf(block);
  const annotation = blockMentionIdentity(block, plain ? 'content' : 'markdown');
  if (!plain && isPlainParagraph(block.markdown)) {
    return (
      <p>
        <AnnotatedInlineText text={block.markdown} annotation={annotation} />
      </p>
    );
  }
  if (annotation) {
    if (!plain) return <AnnotatedMarkdown text={block.markdown} annotation={annotation} />;
    return (
      <p>
        <AnnotatedMarkdown inline="statement" text={plain} annotation={annotation} />
      </p>
    );
  }
  const parts = splitLabelledList(plain ?? block.markdown);
  if (parts) {
    return (
      <ul className="grid gap-1">
        {parts.map((part, index) => (
          <li key={index}>
            <Inline text={part} />
          </li>
        ))}
      </ul>
    );
  }
  if (!plain) return <AnnotatedMarkdown text={block.markdown} />;
  return (
    <p>
      <Inline text={plain} />
    </p>
  );
}

interface BlockNodeProps {
  block: LiveSummaryBlock;
  onJumpToSegment?: (segmentId: string) => void;
}

/** Shows a statement of the live summary, with a button for its evidence. */
export const BlockNode = memo(function BlockNode({ block, onJumpToSegment }: BlockNodeProps) {
  const structured = parseLiveSummaryStructuredContent(block);
  const isLinked = block.segment_ids.length > 0 && structured?.type !== 'causal_analysis';
  return (
    <div className="vl-live-node has-evidence">
      <div className="min-w-0 flex-1 wrap-anywhere">
        {structured ? (
          <StructuredBlock block={block} content={structured} onJumpToSegment={onJumpToSegment} />
        ) : (
          <BlockText block={block} />
        )}
      </div>
      {isLinked && onJumpToSegment && (
        <BlockEvidence segmentIds={block.segment_ids} onJumpToSegment={onJumpToSegment} />
      )}
    </div>
  );
});
