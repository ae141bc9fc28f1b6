import {
  type ReactNode,
  useMemo,
  useCallback,
  useState,
  type RefObject,
  startTransition,
  useLayoutEffect,
  useRef,
} from 'react';
import { cn } from '#ui/base/cn.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { balanceColumns, columnsWithin } from './columns.ts';
import { sectionAnchorId } from './sectionAnchorId.ts';
import { withoutKnowledgeGraph } from './shownSections.ts';
import { SummarySectionView } from './SummarySectionView.tsx';
import './summaryCard.css';
import { afterUserBlocking } from '#base/userBlocking.ts';

/**
 * Returns a ref for an element, and the number of columns that fit into the element. The number is 0 until the element
 * has been measured.
 */
function useColumnCount(): [
  attach: (grid: HTMLElement | null) => (() => void) | undefined,
  count: number,
] {
  const [count, setCount] = useState(0);
  const attach = useCallback((grid: HTMLElement | null) => {
    if (!grid) return undefined;
    const measure = () => setCount(columnsWithin(grid.clientWidth));
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(grid);
    return () => observer.disconnect();
  }, []);
  return [attach, count];
}

/**
 * Returns how many sections to render. A single column begins with the visible sections, so that the page stays
 * responsive.
 */
function useRenderedSections(
  inOneColumn: boolean,
  count: number,
): [column: RefObject<HTMLDivElement | null>, rendered: number] {
  const column = useRef<HTMLDivElement>(null);
  const [rendered, setRendered] = useState(inOneColumn ? 1 : Infinity);

  useLayoutEffect(() => {
    if (rendered >= count) return undefined;
    const next = column.current?.querySelector(`[data-section-index="${rendered}"]`);
    const { top = 0, width = 0 } = next?.getBoundingClientRect() ?? {};
    if (width > 0 && top < window.innerHeight) {
      setRendered(rendered * 2);
      return undefined;
    }
    return afterUserBlocking(() => startTransition(() => setRendered(rendered + 1)));
  }, [rendered, count]);
  return [column, rendered];
}

interface SummaryColumnsProps {
  sections: readonly SummarySection[];
  renderSection?: (section: SummarySection, index: number) => ReactNode;
  /** Shown before the first section. */
  leadingSection?: ReactNode;
  layout?: 'columns' | 'single';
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
  const count = layout === 'single' ? 1 : Math.min(maxColumns, fitting);
  const [single, rendered] = useRenderedSections(layout === 'single', sections.length);
  const hasLeadingBlock = Boolean(leadingSection);
  const columns = useMemo(
    () => balanceColumns(withoutKnowledgeGraph(sections), count, hasLeadingBlock),
    [sections, count, hasLeadingBlock],
  );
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
      {(count === 0 ? [] : columns).map((column, place) => (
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
