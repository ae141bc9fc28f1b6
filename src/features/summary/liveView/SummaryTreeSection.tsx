/*
 * Renders one branch of the summary tree: a heading button above content that can be folded. The
 * section does not store whether it is folded; it reports a click with its id, and the tree
 * answers with a new `collapsed`. Its blocks pass through `blockRows`, which decides what becomes
 * a list and what stands alone. A custom comparison skips renders while the heading, the blocks
 * and the other props are the same, so callbacks from above must keep their identity.
 */
import { motion } from 'motion/react';
import { createElement, memo, useId } from 'react';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import { blockMentionIdentity } from '#models/liveSummary/speakers.ts';
import { cn } from '#ui/base/cn.ts';
import { replaceSpeakerLabels } from '#ui/environment/speakerLabel.ts';
import { ChevronDownIcon } from '#ui/icons/icons.ts';
import { AnnotatedMarkdown } from '../text/AnnotatedMarkdown.tsx';
import { BlockNode } from './BlockNode.tsx';
import { blockRows } from './blockRows.ts';
import { liveSummaryBlockTitle, type LiveSummarySection } from './outline.ts';
import { sectionIcon } from './sectionIcons.ts';

/** Shows a title or heading, with the current names of the speakers in it. */
export function BlockTitle({ block }: { block: LiveSummaryBlock }) {
  // Without an annotation the title is shown as plain text, so its Markdown marks are removed
  // first: "## **Big** `news`" becomes "Big news".
  const annotation = blockMentionIdentity(block, 'markdown');
  if (annotation)
    return <AnnotatedMarkdown inline="block" text={block.markdown} annotation={annotation} />;
  return replaceSpeakerLabels(liveSummaryBlockTitle(block));
}

/**
 * Control points of a cubic Bézier curve, shared with the tree. `as const` keeps the type a tuple
 * of four numbers, where a plain array literal would widen to `number[]`.
 */
export const ease = [0.22, 1, 0.36, 1] as const;

interface SectionProps {
  section: LiveSummarySection;
  /**
   * Folded content stays in the document with a height of 0. It is also made inert, so that the
   * keyboard cannot reach the buttons in it.
   */
  collapsed: boolean;
  /** Changes when sections may have moved. Their movement is then animated. */
  arrangement: string;
  /**
   * Turns off the layout animation, the shift on exit and the section's duration. The folding of
   * the content has no transition of its own and takes its duration from the `MotionConfig` of the
   * tree.
   */
  isStill: boolean;
  /**
   * Receives the id of the section's heading block, the same id that the tree keeps for folded
   * sections.
   */
  onToggle: (id: string) => void;
  onJumpToSegment?: (segmentId: string) => void;
}

/** The outline is new after each update, so compare what it contains. */
const isSameSection = (before: SectionProps, after: SectionProps): boolean =>
  before.collapsed === after.collapsed &&
  before.arrangement === after.arrangement &&
  before.isStill === after.isStill &&
  before.onToggle === after.onToggle &&
  before.onJumpToSegment === after.onJumpToSegment &&
  before.section.heading === after.section.heading &&
  before.section.blocks.length === after.section.blocks.length &&
  before.section.blocks.every((block, index) => block === after.section.blocks[index]);

/** Shows a branch of a live summary: a heading that folds the statements below it. */
export const SummaryTreeSection = memo(function SummaryTreeSection({
  section,
  collapsed,
  arrangement,
  isStill,
  onToggle,
  onJumpToSegment,
}: SectionProps) {
  // Connects the button to the content that it folds. A generated id stays unique even if the same
  // section is shown twice on a page.
  const contentId = useId();
  const { id, heading, blocks } = section;
  // Undefined if no pattern matches the heading. The anchor element is then left out as well.
  const icon = sectionIcon(liveSummaryBlockTitle(heading));
  return (
    <motion.section
      layout={isStill ? false : 'position'}
      layoutDependency={arrangement}
      initial={false}
      exit={{ opacity: 0, y: isStill ? 0 : -6 }}
      transition={{ duration: isStill ? 0 : 0.22, ease }}
      data-vl-tree="section"
    >
      <h3>
        <button
          type="button"
          data-vl-tree="heading"
          aria-expanded={!collapsed}
          aria-controls={contentId}
          className="vl-live-tree__heading vl-reach"
          onClick={() => onToggle(id)}
        >
          {icon && <span data-vl-tree="anchor">{createElement(icon, { size: 16 })}</span>}
          <span className="min-w-0 flex-1">
            <BlockTitle block={heading} />
          </span>
          <ChevronDownIcon
            size={14}
            className={cn('shrink-0 text-faint transition-[rotate]', collapsed && '-rotate-90')}
          />
        </button>
      </h3>
      <motion.div
        id={contentId}
        data-vl-tree="content"
        inert={collapsed}
        initial={false}
        animate={collapsed ? { height: 0, opacity: 0 } : { height: 'auto', opacity: 1 }}
        className="vl-live-tree__content"
      >
        {blockRows(blocks).map((row) =>
          row.compact ? (
            <ul key={row.key} className="vl-live-tree__points">
              {row.blocks.map((block) => (
                <li key={block.block_id} data-vl-tree="row">
                  <BlockNode block={block} onJumpToSegment={onJumpToSegment} />
                </li>
              ))}
            </ul>
          ) : (
            <div key={row.key} data-vl-tree="row">
              <BlockNode block={row.blocks[0]!} onJumpToSegment={onJumpToSegment} />
            </div>
          ),
        )}
      </motion.div>
    </motion.section>
  );
}, isSameSection);
