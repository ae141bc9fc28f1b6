import { MotionConfig } from 'motion/react';
import type { ReactNode } from 'react';
import { SkinProvider } from '../SkinProvider.tsx';
import type { ThemePreferences } from './preferences.ts';
import { themeAppearance } from './themes.ts';
import { StyleLoader } from './StyleLoader.tsx';
import { usePaintedTheme } from './usePaintedTheme.ts';

interface ThemedPageProps extends ThemePreferences {
  children: ReactNode;
}

/** Draws the whole page in a theme. */
export function ThemedPage({ theme: wanted, appearance, children }: ThemedPageProps) {
  const { id: theme } = usePaintedTheme(wanted);
  return (
    <SkinProvider skinOverride="default" appearanceOverride={themeAppearance(theme, appearance)}>
      <StyleLoader theme={theme}>
        <MotionConfig reducedMotion="always">{children}</MotionConfig>
      </StyleLoader>
    </SkinProvider>
  );
}
