import { useMemo, useState } from 'react';
import type { TableOfContentsControl } from '#features/summary/card/SummaryTableOfContents.tsx';
import type { MomentPageProps } from '../momentPageProps.ts';

/**
 * Returns the state of the table of contents for a moment beside the timeline. Returns undefined for a moment on a page
 * of its own.
 */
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
