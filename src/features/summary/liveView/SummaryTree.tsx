/*
 * Keeps track of the folded sections and gives each section its share of that state. The title and
 * the lead blocks form a root, which is left out if both are missing, and the sections follow as
 * branches that report clicks back through `toggle`. All branches receive the same `arrangement`,
 * so a change in one of them also lets the others move.
 */
import { AnimatePresence, MotionConfig } from 'motion/react';
import { useCallback, useState } from 'react';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { FileTextIcon } from '#ui/icons/icons.ts';
import { drawTreeLines } from '../tree/attachTreePainter.ts';
import { BlockNode } from './BlockNode.tsx';
import type { LiveSummaryOutline } from './outline.ts';
import { BlockTitle, ease, SummaryTreeSection } from './SummaryTreeSection.tsx';

interface SummaryTreeProps {
  outline: LiveSummaryOutline;
  onJumpToSegment?: (segmentId: string) => void;
}

/** Shows a live summary as a tree with branches that the user can fold. */
export function SummaryTree({ outline, onJumpToSegment }: SummaryTreeProps) {
  const { title, lead, sections } = outline;
  // Holds heading ids rather than section objects, so a section stays folded when the outline is
  // built again. A new section starts open, because its id is not in the set.
  const [collapsed, setCollapsed] = useState<ReadonlySet<string>>(new Set());
  // The function has to keep its identity, because each section compares `onToggle` before it
  // skips a render.
  const toggle = useCallback(
    (id: string) =>
      setCollapsed((before) => {
        // React skips an update that returns the same object, so the set is copied and not changed
        // in place.
        const after = new Set(before);
        // `delete` returns true if the section was folded, and has then already unfolded it.
        // Otherwise the id is added.
        if (!after.delete(id)) after.add(id);
        return after;
      }),
    [],
  );
  const isStill = useReducedMotion();
  // Contains what can move a section: the block counts and the folded ids. Two sections with 2 and
  // 3 blocks, and `h` folded, give `2,3 h`.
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
              <SummaryTreeSection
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
