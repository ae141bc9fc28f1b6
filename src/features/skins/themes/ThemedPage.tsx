/*
 * Puts a theme on the root element and wraps the page in the providers that it needs. The theme id
 * sets the palette attributes, while `SkinProvider` gets the default skin and an appearance that
 * suits the theme. Inside it, `StyleLoader` reads the resulting appearance, loads the matching
 * styles and then sets one attribute per category.
 */
import { MotionConfig } from 'motion/react';
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { SkinSlotOverrides } from '#ui/palette/SkinSlotOverrides.tsx';
import { refreshColors } from '../refreshColors.ts';
import { SkinProvider } from '../SkinProvider.tsx';
import type { ThemePreferences } from './preferences.ts';
import { styleCategories } from './styleCategories.ts';
import { latestStyles, loadStyles, stylesIn } from './styleLoading.ts';
import { getTheme, themeAppearance } from './themes.ts';

/**
 * For example, the category `player` becomes `data-ui2-player`.
 */
const attributeOf = (category: string) => `data-ui2-${category}`;

/** Applies the component styles of a theme, as soon as their drawings have loaded. */
function StyleLoader({ theme, children }: { theme: string; children: ReactNode }) {
  const { appearance } = useSkinContext();
  // As text, the styles are compared by content. A new object with the same styles doesn't start
  // the loading again.
  const neededStyles = JSON.stringify(stylesIn(appearance, getTheme(theme).styles));
  const [loaded, setLoaded] = useState(latestStyles);
  const isOnline = useOnlineState();

  useLayoutEffect(() => {
    let current = true;
    // If the theme changes during loading, the cleanup has set `current` to false, so a late
    // result can't replace the newer styles.
    void loadStyles(JSON.parse(neededStyles)).then((result) => current && setLoaded(result));
    return () => {
      current = false;
    };
    // `isOnline` runs the effect again when the network is back, because drawings may still be missing.
  }, [neededStyles, isOnline]);

  useLayoutEffect(() => {
    const root = document.documentElement;
    for (const category of styleCategories)
      root.setAttribute(attributeOf(category), loaded.styles[category]);
    // The attributes are on the root element, outside React's tree, so they would remain after
    // unmounting.
    return () => {
      for (const category of styleCategories) root.removeAttribute(attributeOf(category));
    };
  }, [loaded]);

  return <SkinSlotOverrides slots={loaded.slots}>{children}</SkinSlotOverrides>;
}

interface ThemedPageProps extends ThemePreferences {
  children: ReactNode;
}

/** Shows the whole page in a theme. */
export function ThemedPage({ theme: chosenTheme, appearance, children }: ThemedPageProps) {
  // An unknown id is replaced with that of an existing theme, so the code below works with a valid
  // one.
  const { id: theme } = getTheme(chosenTheme);
  useLayoutEffect(() => {
    const { dataset } = document.documentElement;
    // `index.html` has already applied the first theme.
    if (dataset.ui2Theme === theme) return;
    Object.assign(dataset, { uiVersion: '2', ui2Theme: theme });
    // This must follow the new attributes, because the colours are computed from the palette that
    // they select.
    refreshColors();
  }, [theme]);
  return (
    <SkinProvider skinOverride="default" appearanceOverride={themeAppearance(theme, appearance)}>
      <StyleLoader theme={theme}>
        <MotionConfig reducedMotion="always">{children}</MotionConfig>
      </StyleLoader>
    </SkinProvider>
  );
}
