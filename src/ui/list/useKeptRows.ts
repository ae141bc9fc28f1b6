import { useEffect, useState, type FocusEvent, type RefObject } from 'react';

const mostSelected = 150;

/** The rows that the user is busy with and that must not go when they scroll out of view. */
export function useKeptRows(list: RefObject<HTMLElement | null>) {
  const [focused, setFocused] = useState<number>();
  const [selected, setSelected] = useState<readonly number[]>([]);

  useEffect(() => {
    const followSelection = () => {
      const rows = selectedRows(list.current!);
      setSelected((known) => (known.join() === rows.join() ? known : rows));
    };
    document.addEventListener('selectionchange', followSelection);
    return () => document.removeEventListener('selectionchange', followSelection);
  }, [list]);

  return {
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
  const range = selection.getRangeAt(0);
  const rows = [...list.children].filter((row) => range.intersectsNode(row));
  return rows.slice(0, mostSelected).map(rowIndex);
}
