import { memo } from 'react';
import { AnnotatedInlineText } from '../text/AnnotatedInlineText.tsx';
import { AnnotatedMarkdown } from '../text/AnnotatedMarkdown.tsx';
import { InlineSummaryText } from '../text/InlineSummaryText.tsx';
import { isPlainParagraph } from '../text/isPlainText.ts';
import { BlockEvidence } from './BlockEvidence.tsx';
import { plainContentOf, repairBoldSpacing, splitLabelledList } from './blockText.ts';
import type { LiveSummaryBlock } from '#records/liveSummary/model.ts';
import { blockMentionIdentity } from '#records/liveSummary/speakers.ts';
import { StructuredBlock } from './StructuredBlock.tsx';
import { parseLiveSummaryStructuredContent } from './structuredContent.ts';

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

/** One statement of the summary, with the way to the words that it rests on. */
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
