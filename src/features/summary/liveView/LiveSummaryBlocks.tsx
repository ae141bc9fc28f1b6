import { memo, type ReactNode, useMemo } from 'react';
import { liveSummaryBlocksFromMarkdown } from '#models/liveSummary/markdownBlocks.ts';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { AnnotatedMarkdown } from '../text/AnnotatedMarkdown.tsx';
import { BlockNode } from './BlockNode.tsx';
import { buildLiveSummaryOutline } from './outline.ts';
import { SummaryTree } from './SummaryTree.tsx';
import './liveSummary.css';

const markdownComponents = {
  li: ({ children }: { children?: ReactNode }) => <li className="vl-live-card">{children}</li>,
};

interface LiveSummaryBlocksProps {
  blocks: readonly LiveSummaryBlock[];
  /** The whole summary as text. Shown if there are no blocks. */
  markdown: string;
  /** Positions of speaker names in `markdown`. */
  annotation?: SpeakerMentionIdentity;
  onJumpToSegment?: (segmentId: string) => void;
}

/** Shows a live summary: as a tree if it has sections, otherwise as a list of blocks or as text. */
export const LiveSummaryBlocks = memo(function LiveSummaryBlocks({
  blocks,
  markdown,
  annotation,
  onJumpToSegment,
}: LiveSummaryBlocksProps) {
  const outline = useMemo(() => {
    const isBareText = blocks.length === 0 && !annotation && markdown.trim() !== '';
    return buildLiveSummaryOutline(isBareText ? liveSummaryBlocksFromMarkdown(markdown) : blocks);
  }, [blocks, markdown, annotation]);

  if (outline) return <SummaryTree outline={outline} onJumpToSegment={onJumpToSegment} />;
  if (blocks.length > 0) {
    return (
      <div className="grid grid-cols-1 gap-2">
        {blocks.map((block) => (
          <div key={block.block_id} className="vl-live-card">
            <BlockNode block={block} onJumpToSegment={onJumpToSegment} />
          </div>
        ))}
      </div>
    );
  }
  return (
    <div className="vl-live-markdown">
      <AnnotatedMarkdown text={markdown} annotation={annotation} components={markdownComponents} />
    </div>
  );
});
