import { useRef, type ReactNode, type RefObject } from 'react';

interface SelectionLens<Row extends HTMLElement> {
  bind: { ref: RefObject<Row | null> };
  hostRef: RefObject<HTMLElement | null>;
  lens: ReactNode;
  litIndex: number;
}

/**
 * Provides the lens that marks the selected item of a row. The current design shows no such lens, so `lens` is null and
 * only the row's `ref` is used.
 */
export function useSelectionLens<Row extends HTMLElement>(_selection: {
  enabled: boolean;
  selected: number;
  onSelect: (index: number) => void;
}): SelectionLens<Row> {
  const row = useRef<Row>(null);
  const hostRef = useRef<HTMLElement>(null);
  return { bind: { ref: row }, hostRef, lens: null, litIndex: -1 };
}
