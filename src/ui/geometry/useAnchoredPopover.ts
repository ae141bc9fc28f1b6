import { useLayoutEffect, useRef, type RefObject } from 'react';
import { anchorPopover } from './anchoredPopover.ts';

/** Places a panel above or below its anchor while the panel is open. For a panel that a button opens, use `Popover`. */
export function useAnchoredPopover<
  Anchor extends HTMLElement = HTMLDivElement,
  Panel extends HTMLElement = HTMLDivElement,
>(
  open: boolean,
  gap: number,
  floating = true,
  ancestorBounds = false,
): { anchorRef: RefObject<Anchor | null>; panelRef: RefObject<Panel | null> } {
  const anchorRef = useRef<Anchor>(null);
  const panelRef = useRef<Panel>(null);
  useLayoutEffect(() => {
    if (!open || !anchorRef.current || !panelRef.current) return undefined;
    return anchorPopover(anchorRef.current, panelRef.current, { gap, floating, ancestorBounds });
  }, [open, gap, floating, ancestorBounds]);
  return { anchorRef, panelRef };
}
