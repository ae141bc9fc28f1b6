import { useEffect, useLayoutEffect, useState } from 'react';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { refreshColors } from '../refreshColors.ts';
import { loadSkinSheet } from '../skinSheet.ts';
import { getTheme, type Theme } from './themes.ts';

/** Applies the colours of a theme when they have loaded, and returns the theme whose colours are visible. */
export function usePaintedTheme(id?: string): Theme {
  const chosenTheme = getTheme(id);
  const [painted, setPainted] = useState(chosenTheme);
  const [isAwaited, setAwaited] = useState(false);
  const isOnline = useOnlineState();

  useEffect(() => {
    let current = true;
    function paint(isMissing: boolean): void {
      if (!current) return;
      setPainted(chosenTheme);
      setAwaited(isMissing);
    }
    loadSkinSheet(chosenTheme.id).then(
      () => paint(false),
      (failure: unknown) => {
        console.error('[ui2-skin] a theme failed to load; showing the default look', failure);
        paint(true);
      },
    );
    return () => {
      current = false;
    };
    // `isOnline` runs the effect again when the network is back, because the colours may still be missing.
  }, [chosenTheme, isOnline]);

  useLayoutEffect(() => {
    const root = document.documentElement;
    const { dataset } = root;
    // `index.html` has already applied the first theme.
    if (dataset.ui2Theme === painted.id && 'ui2Awaited' in dataset === isAwaited) return;
    Object.assign(dataset, { uiVersion: '2', ui2Theme: painted.id });
    root.toggleAttribute('data-ui2-awaited', isAwaited);
    refreshColors();
  }, [painted, isAwaited]);

  return isAwaited ? getTheme() : painted;
}
