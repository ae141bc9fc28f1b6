import { useEffect, useLayoutEffect, useState } from 'react';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { refreshColors } from '../refreshColors.ts';
import { loadSkinSheet } from '../skinSheet.ts';
import { getTheme, type Theme } from './themes.ts';

/** Paints the page in a theme as soon as its colours are there, and like the usual one while they can't be had. Gives the theme that it looks like. */
export function usePaintedTheme(id?: string): Theme {
  const wanted = getTheme(id);
  const [painted, setPainted] = useState(wanted);
  const [isAwaited, setAwaited] = useState(false);
  const isOnline = useOnlineState();

  useEffect(() => {
    let current = true;
    function paint(isMissing: boolean): void {
      if (!current) return;
      setPainted(wanted);
      setAwaited(isMissing);
    }
    loadSkinSheet(wanted.id).then(
      () => paint(false),
      (failure: unknown) => {
        console.error('[ui2-skin] a theme failed to load; showing the default look', failure);
        paint(true);
      },
    );
    return () => {
      current = false;
    };
    // What could not be had without a network comes with it.
  }, [wanted, isOnline]);

  useLayoutEffect(() => {
    const root = document.documentElement;
    const { dataset } = root;
    // The boot page has painted the first theme already.
    if (dataset.ui2Theme === painted.id && 'ui2Awaited' in dataset === isAwaited) return;
    Object.assign(dataset, { uiVersion: '2', ui2Theme: painted.id });
    root.toggleAttribute('data-ui2-awaited', isAwaited);
    refreshColors();
  }, [painted, isAwaited]);

  return isAwaited ? getTheme() : painted;
}
