import { useEffect, useLayoutEffect, useState } from 'react';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { refreshColors } from '../refreshColors.ts';
import { loadSkinSheet } from '../skinSheet.ts';
import { getTheme, type Theme } from './themes.ts';

/** Paints the page in a theme as soon as its colours are there, in the usual one if they can't be had. Gives the theme that is painted now. */
export function usePaintedTheme(id?: string): Theme {
  const wanted = getTheme(id);
  const [painted, setPainted] = useState(wanted);
  const isOnline = useOnlineState();

  useEffect(() => {
    let current = true;
    const paint = (theme: Theme) => current && setPainted(theme);
    loadSkinSheet(wanted.id).then(
      () => paint(wanted),
      (failure: unknown) => {
        console.error('[ui2-skin] a theme failed to load; showing the default look', failure);
        paint(getTheme());
      },
    );
    return () => {
      current = false;
    };
    // What could not be had without a network comes with it.
  }, [wanted, isOnline]);

  useLayoutEffect(() => {
    const { dataset } = document.documentElement;
    // The boot page has painted the first theme already.
    if (dataset.ui2Theme === painted.id) return;
    Object.assign(dataset, { uiVersion: '2', ui2Theme: painted.id });
    refreshColors();
  }, [painted]);

  return painted;
}
