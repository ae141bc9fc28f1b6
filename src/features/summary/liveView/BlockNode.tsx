/*
 * Renders one block of the live summary in the view that suits its content. `BlockNode` first
 * tries to parse structured content; otherwise `BlockText` takes the plain content or, if there is
 * none, the Markdown. Each of these two texts comes with the speaker annotation for its own field,
 * and the annotation then decides which renderers may be used.
 */
import { memo } from 'react';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import { blockMentionIdentity } from '#models/liveSummary/speakers.ts';
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { AnnotatedInlineText } from '../text/AnnotatedInlineText.tsx';
import { AnnotatedMarkdown } from '../text/AnnotatedMarkdown.tsx';
import { InlineSummaryText } from '../text/InlineSummaryText.tsx';
import { isPlainParagraph } from '../text/isPlainText.ts';
import { BlockEvidence } from './BlockEvidence.tsx';
import { plainContentOf, repairBoldSpacing, splitLabelledList } from './blockText.ts';
import { StructuredBlock } from './StructuredBlock.tsx';
import { parseLiveSummaryStructuredContent } from './structuredContent.ts';

interface TextProps {
  text: string;
  annotation?: SpeakerMentionIdentity;
}

/**
 * Used only for text without an annotation, because a repair may change the text to which an
 * annotation refers.
 */
const Inline = ({ text }: { text: string }) => <InlineSummaryText text={repairBoldSpacing(text)} />;

const LabelledList = ({ parts }: { parts: readonly string[] }) => (
  <ul className="grid gap-1">
    {parts.map((part, index) => (
      <li key={index}>
        <Inline text={part} />
      </li>
    ))}
  </ul>
);

function PlainText({ text, annotation }: TextProps) {
  // An annotation belongs to the whole text, so annotated text isn't split into list items.
  const parts = annotation ? undefined : splitLabelledList(text);
  if (parts) return <LabelledList parts={parts} />;
  return (
    <p>
      {annotation ? (
        <AnnotatedMarkdown inline="statement" text={text} annotation={annotation} />
      ) : (
        <Inline text={text} />
      )}
    </p>
  );
}

function MarkdownText({ text, annotation }: TextProps) {
  // Tested before the list, so a plain paragraph is never split, and it doesn't go through the
  // Markdown renderer either.
  if (isPlainParagraph(text)) {
    return (
      <p>
        <AnnotatedInlineText text={text} annotation={annotation} />
      </p>
    );
  }
  const parts = annotation ? undefined : splitLabelledList(text);
  if (parts) return <LabelledList parts={parts} />;
  return <AnnotatedMarkdown text={text} annotation={annotation} />;
}

function BlockText({ block }: { block: LiveSummaryBlock }) {
  // An empty string counts as no plain content and leads to the Markdown as well.
  const plain = plainContentOf(block);
  return plain ? (
    <PlainText text={plain} annotation={blockMentionIdentity(block, 'content')} />
  ) : (
    <MarkdownText text={block.markdown} annotation={blockMentionIdentity(block, 'markdown')} />
  );
}

interface BlockNodeProps {
  block: LiveSummaryBlock;
  onJumpToSegment?: (segmentId: string) => void;
}

/** Shows a statement of the live summary, with a button for its evidence. */
export const BlockNode = memo(function BlockNode({ block, onJumpToSegment }: BlockNodeProps) {
  const structured = parseLiveSummaryStructuredContent(block);
  // A causal analysis carries sources on its branches, so it gets no common button for the block.
  // A block without segments has no evidence to show.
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
