import type { RowSelection } from './TimelineSelectionCheckbox.tsx';
import type { TimelineSelection } from './useTimelineSelection.ts';

/** Returns whether the row of a moment can be deleted, and its state while the user is selecting several moments. */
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
