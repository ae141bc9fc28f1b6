import { useLayoutEffect, useState, type FocusEvent, type RefObject } from 'react';
import { flushSync } from 'react-dom';

/** Returns the rows that must stay mounted out of view, because they contain the focus or selected text. */
export function useKeptRows(list: RefObject<HTMLElement | null>) {
  const [focused, setFocused] = useState<number>();
  /** Indexes of the first and the last selected row. Empty if no text is selected. */
  const [selected, setSelected] = useState<readonly number[]>([]);
  const [isCopying, setCopying] = useState(false);

  // A layout effect, because its listeners must be removed together with the list. Otherwise, `followSelection` could
  // run without a list.
  useLayoutEffect(() => {
    const followSelection = () => {
      const rows = selectedRows(list.current!);
      setSelected((rowsBefore) => (rowsBefore.join() === rows.join() ? rowsBefore : rows));
    };
    // The browser copies only text that is in the page, so mount all selected rows during the copy.
    const drawSelected = () => {
      flushSync(() => setCopying(true));
      setTimeout(() => setCopying(false));
    };
    document.addEventListener('selectionchange', followSelection);
    document.addEventListener('copy', drawSelected);
    return () => {
      document.removeEventListener('selectionchange', followSelection);
      document.removeEventListener('copy', drawSelected);
    };
  }, [list]);

  return {
    copied: isCopying ? selected : [],
    // Keep the rows next to the focused row, too, because the arrow keys and Tab move the focus there.
    keptRows: focused === undefined ? selected : [focused - 1, focused, focused + 1, ...selected],
    listeners: {
      onFocusCapture({ target, currentTarget }: FocusEvent) {
        const row = [...currentTarget.children].find((child) => child.contains(target));
        if (row) setFocused(rowIndex(row));
      },
      onBlurCapture({ relatedTarget, currentTarget }: FocusEvent) {
        if (relatedTarget && !currentTarget.contains(relatedTarget)) setFocused(undefined);
      },
    },
  };
}

const rowIndex = (row: Element) => Number((row as HTMLElement).dataset.index);

function selectedRows(list: HTMLElement): number[] {
  const selection = document.getSelection();
  if (!selection || selection.isCollapsed || selection.rangeCount === 0) return [];
  const isHidden = list.getClientRects().length === 0;
  if (isHidden) return [];
  const range = selection.getRangeAt(0);
  const rows = [...list.children].filter((row) => range.intersectsNode(row));
  return rows.length > 0 ? [rowIndex(rows[0]!), rowIndex(rows.at(-1)!)] : [];
}
