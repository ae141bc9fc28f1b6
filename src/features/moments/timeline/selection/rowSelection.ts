import type { RowSelection } from './TimelineSelectionCheckbox.tsx';
import type { TimelineSelection } from './useTimelineSelection.ts';

/** What the choosing of several moments means for the row of one. */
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
