import { useMemo, useState } from 'react';
import type { TableOfContentsControl } from '#features/summary/card/SummaryTableOfContents.tsx';

/** How the host of a moment lays it out. */
export interface MomentPageProps {
  momentId: number;
  /** A page of its own, or beside the timeline. */
  variant: 'page' | 'embedded';
  /** "exclusive": the host owns whether the table of contents is unfolded. */
  tableOfContentsMode?: 'inline' | 'exclusive';
  tableOfContentsExpanded?: boolean;
  onTableOfContentsExpandedChange?: (expanded: boolean) => void;
}

/** The table of contents beside the timeline; a page of its own leaves it to the summary. */
export function useTableOfContents({
  variant,
  tableOfContentsMode,
  tableOfContentsExpanded = false,
  onTableOfContentsExpandedChange,
}: MomentPageProps): TableOfContentsControl | undefined {
  const [folded, setFolded] = useState(false);
  return useMemo(() => {
    if (variant === 'page') return undefined;
    if (tableOfContentsMode !== 'exclusive')
      return { collapsed: folded, onToggle: () => setFolded(!folded) };
    return {
      collapsed: !tableOfContentsExpanded,
      onToggle: () => onTableOfContentsExpandedChange?.(!tableOfContentsExpanded),
    };
  }, [
    variant,
    tableOfContentsMode,
    folded,
    tableOfContentsExpanded,
    onTableOfContentsExpandedChange,
  ]);
}
