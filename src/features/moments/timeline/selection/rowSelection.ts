import type { RowSelection } from './TimelineSelectionCheckbox.tsx';
import type { TimelineSelection } from './useTimelineSelection.ts';

/**
 * Returns whether a moment can be deleted from its row. While the user is selecting several moments, also returns the
 * selection state of the row.
 */
export function rowSelection(
  selection: TimelineSelection | undefined,
  momentId: number,
): { deletable: boolean; selection?: RowSelection } {
  const isProtected = selection?.protectedId === momentId;
  if (!selection?.active) return { deletable: !isProtected };
  return {
    deletable: false,
    selection: {
      checked: selection.selectedIds.has(momentId),
      disabled: selection.busy || isProtected,
      protected: isProtected,
      onToggle: () => selection.toggle(momentId),
    },
  };
}
