/*
 * Lays out the sections of a summary in a grid. The grid measures its own width, which together
 * with `maxColumns` gives the number of columns, and `balanceColumns` distributes the sections
 * among them. In the single layout the number is 1, and the grid gets the ref of
 * `useRenderedSections` instead. Sections that aren't to be rendered yet still get their element,
 * so their anchors exist from the start.
 */
import { type ReactNode, useCallback, useMemo, useState } from 'react';
import type { SummarySection } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import { balanceColumns, columnsWithin } from './columns.ts';
import { sectionAnchorId } from './sectionAnchorId.ts';
import { withoutKnowledgeGraph } from './shownSections.ts';
import { SummarySectionView } from './SummarySectionView.tsx';
import './summaryCard.css';
import { useRenderedSections } from './useRenderedSections.ts';

/**
 * Returns a ref for an element, and the number of columns that fit into the element. The number is undefined
 * until the element has been measured.
 */
function useColumnCount(): [
  attach: (grid: HTMLElement | null) => (() => void) | undefined,
  count: number | undefined,
] {
  const [count, setCount] = useState<number>();
  // Has to stay the same function between renders. React detaches and attaches a ref that changes,
  // which would measure again and create a new observer each time.
  const attach = useCallback((grid: HTMLElement | null) => {
    if (!grid) return undefined;
    const measure = () => setCount(columnsWithin(grid.clientWidth));
    // Gives the first number right away, without waiting for the observer to report.
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(grid);
    return () => observer.disconnect();
  }, []);
  return [attach, count];
}

interface SummaryColumnsProps {
  sections: readonly SummarySection[];
  renderSection?: (section: SummarySection, index: number) => ReactNode;
  /** Shown before the first section. */
  leadingSection?: ReactNode;
  layout?: 'columns' | 'single';
  /**
   * Upper limit. A narrow grid gets fewer columns.
   */
  maxColumns?: number;
}

const renderPlain = (section: SummarySection, index: number) => (
  <SummarySectionView section={section} index={index} />
);

/** Shows the sections of a summary in as many columns as fit. */
export function SummaryColumns({
  sections,
  renderSection = renderPlain,
  leadingSection,
  layout = 'columns',
  maxColumns = 2,
}: SummaryColumnsProps) {
  const [attach, fitting] = useColumnCount();
  // Stays undefined until the grid is measured. With room for 3 columns and a limit of 2 it
  // becomes 2, and with room for 1 it becomes 1.
  const count = layout === 'single' ? 1 : fitting && Math.min(maxColumns, fitting);
  // Sections with an index from `rendered` on stay empty and are marked with `data-not-drawn`.
  const [single, rendered] = useRenderedSections(layout === 'single', sections.length);
  const hasLeadingBlock = Boolean(leadingSection);
  // Before the measurement this assumes one column, which is enough to find out below whether
  // there is anything to show.
  const columns = useMemo(
    () => balanceColumns(withoutKnowledgeGraph(sections), count ?? 1, hasLeadingBlock),
    [sections, count, hasLeadingBlock],
  );
  // Has to come after all hooks. After this line the grid is rendered even while the count is
  // unknown, because without the element there would be nothing to measure.
  if (columns[0]!.length === 0 && !hasLeadingBlock) return null;
  return (
    <div
      ref={layout === 'single' ? single : attach}
      className={cn('vl-final-summary-columns', {
        'vl-final-summary-columns--single': layout === 'single',
      })}
      style={{ gridTemplateColumns: `repeat(${columns.length}, minmax(0, 1fr))` }}
    >
      {/* Show nothing until the width is known, because sections that change their column would be rendered twice. */}
      {(count === undefined ? [] : columns).map((column, place) => (
        <div key={place} className="vl-final-summary-column">
          {place === 0 && hasLeadingBlock && (
            <div data-section-id="__leading" className="empty:hidden">
              {leadingSection}
            </div>
          )}
          {column.map(({ section, index }) => (
            <div
              key={section.id}
              id={sectionAnchorId(section.id)}
              data-section-id={section.id}
              data-section-index={index}
              data-not-drawn={index >= rendered || undefined}
              style={{ '--vl-place': index }}
            >
              {index < rendered && renderSection(section, index)}
            </div>
          ))}
        </div>
      ))}
    </div>
  );
}
