import { useLayoutEffect, useState, type FocusEvent, type RefObject } from 'react';
import { flushSync } from 'react-dom';

/** The rows that the user is busy with and that must not go when they scroll out of view. */
export function useKeptRows(list: RefObject<HTMLElement | null>) {
  const [focused, setFocused] = useState<number>();
  /** The first and the last. */
  const [selected, setSelected] = useState<readonly number[]>([]);
  const [isCopying, setCopying] = useState(false);

  // It ends together with the list: what has gone must not be looked through.
  useLayoutEffect(() => {
    const followSelection = () => {
      const rows = selectedRows(list.current!);
      setSelected((known) => (known.join() === rows.join() ? known : rows));
    };
    // The browser copies what is in the page: for that moment, all that was selected is.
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
    // The arrow keys and Tab lead from the focused row to those beside it.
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
