/*
 * Keeps the width that the user chose, stores it, and derives the width to show from it and the
 * size of the window.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { storedText } from '#base/stored.ts';
import {
  appSidebarWidth,
  readSidebarWidth,
  requestedSidebarWidth,
  widestSidebar,
} from './appSidebarWidth.ts';

export interface SidebarWidth {
  width: number;
  minWidth: number;
  maxWidth: number;
  onWidthChange: (width: number) => void;
}

export const sidebarWidthKey = 'vorlane.sidebar_width';

/**
 * Defined outside the hook, so that its identity is stable and React doesn't subscribe again after
 * each render.
 */
function followWindow(changed: () => void) {
  window.addEventListener('resize', changed);
  return () => window.removeEventListener('resize', changed);
}

/**
 * Returns the width of the classic sidebar, which is stored under `key`. A narrow window limits the width, but not the
 * stored value.
 */
export function useSidebarWidth(key?: string): SidebarWidth {
  // The stored text is read once, on the first render. Without a key, the width starts at the
  // default and is never stored.
  const [kept, keep] = useState(() => readSidebarWidth(key && storedText(key).read()));
  const maxWidth = widestSidebar(useSyncExternalStore(followWindow, () => window.innerWidth));
  useEffect(() => {
    if (key) storedText(key).write(String(kept));
  }, [key, kept]);
  // If 380 is kept and the window has 700 pixels, the sidebar gets 340, and returns to 380 when
  // the window grows.
  return {
    width: Math.min(kept, maxWidth),
    minWidth: appSidebarWidth.min,
    maxWidth,
    onWidthChange(requestedWidth) {
      if (Number.isFinite(requestedWidth)) keep(requestedSidebarWidth(requestedWidth, maxWidth));
    },
  };
}
