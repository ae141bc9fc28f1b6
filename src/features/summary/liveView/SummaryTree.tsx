import { AnimatePresence, motion, MotionConfig } from 'motion/react';
import { createElement, memo, useCallback, useId, useState } from 'react';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import { blockMentionIdentity } from '#models/liveSummary/speakers.ts';
import { drawTreeLines } from '../tree/attachTreePainter.ts';
import { cn } from '#ui/base/cn.ts';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { replaceSpeakerLabels } from '#ui/environment/speakerLabel.ts';
import { ChevronDownIcon, FileTextIcon } from '#ui/icons/icons.ts';
import { AnnotatedMarkdown } from '../text/AnnotatedMarkdown.tsx';
import { BlockNode } from './BlockNode.tsx';
import { blockRows } from './blockRows.ts';
import {
  liveSummaryBlockTitle,
  type LiveSummaryOutline,
  type LiveSummarySection,
} from './outline.ts';
import { sectionIcon } from './sectionIcons.ts';

/** Shows a title or heading, with the current names of the speakers in it. */
function BlockTitle({ block }: { block: LiveSummaryBlock }) {
  const annotation = blockMentionIdentity(block, 'markdown');
  if (annotation)
    return <AnnotatedMarkdown inline="block" text={block.markdown} annotation={annotation} />;
  return replaceSpeakerLabels(liveSummaryBlockTitle(block));
}

const ease = [0.22, 1, 0.36, 1] as const;

interface SectionProps {
  section: LiveSummarySection;
  collapsed: boolean;
  /** Changes when sections may have moved. Their movement is then animated. */
  arrangement: string;
  isStill: boolean;
  onToggle: (id: string) => void;
  onJumpToSegment?: (segmentId: string) => void;
}

const isSameSection = (before: SectionProps, after: SectionProps): boolean =>
  before.collapsed === after.collapsed &&
  before.arrangement === after.arrangement &&
  before.isStill === after.isStill &&
  before.onToggle === after.onToggle &&
  before.onJumpToSegment === after.onJumpToSegment &&
  before.section.heading === after.section.heading &&
  before.section.blocks.length === after.section.blocks.length &&
  before.section.blocks.every((block, index) => block === after.section.blocks[index]);

const Section = memo(function Section({
  section,
  collapsed,
  arrangement,
  isStill,
  onToggle,
  onJumpToSegment,
}: SectionProps) {
  const contentId = useId();
  const { id, heading, blocks } = section;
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
          className="vl-live-tree__heading"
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

interface SummaryTreeProps {
  outline: LiveSummaryOutline;
  onJumpToSegment?: (segmentId: string) => void;
}

/** Shows a live summary as a tree with branches that the user can fold. */
export function SummaryTree({ outline, onJumpToSegment }: SummaryTreeProps) {
  const { title, lead, sections } = outline;
  const [collapsed, setCollapsed] = useState<ReadonlySet<string>>(new Set());
  const toggle = useCallback(
    (id: string) =>
      setCollapsed((before) => {
        const after = new Set(before);
        if (!after.delete(id)) after.add(id);
        return after;
      }),
    [],
  );
  const isStill = useReducedMotion();
  const arrangement = `${sections.map(({ blocks }) => blocks.length).join()} ${[...collapsed].join()}`;
  return (
    <MotionConfig transition={{ duration: isStill ? 0 : 0.18, ease }}>
      <div
        ref={drawTreeLines}
        data-vl-tree="flow"
        data-vl-tree-key={sections[0]?.id}
        className="vl-live-tree"
      >
        {(title || lead.length > 0) && (
          <div data-vl-tree="root" className="vl-live-tree__root">
            {title && (
              <h2 className="flex items-center gap-2 text-base font-semibold">
                <FileTextIcon size={16} data-vl-tree="anchor" className="shrink-0" />
                <BlockTitle block={title} />
              </h2>
            )}
            {lead.map((block) => (
              <BlockNode key={block.block_id} block={block} onJumpToSegment={onJumpToSegment} />
            ))}
          </div>
        )}
        <div data-vl-tree="branches" className="vl-live-tree__branches">
          <AnimatePresence initial={false}>
            {sections.map((section) => (
              <Section
                key={section.id}
                section={section}
                collapsed={collapsed.has(section.id)}
                arrangement={arrangement}
                isStill={isStill}
                onToggle={toggle}
                onJumpToSegment={onJumpToSegment}
              />
            ))}
          </AnimatePresence>
        </div>
      </div>
    </MotionConfig>
  );
}
