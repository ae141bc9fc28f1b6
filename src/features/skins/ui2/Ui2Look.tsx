/*
 * Turns preferences into a look: the theme id from `usePaintedTheme` decides both the appearance
 * and the component styles below it.
 */
import { MotionConfig } from 'motion/react';
import type { ReactNode } from 'react';
import { SkinProvider } from '../SkinProvider.tsx';
import type { Ui2Preferences } from './preferences.ts';
import { ui2ThemeAppearance } from './themes.ts';
import { Ui2StyleLoader } from './Ui2StyleLoader.tsx';
import { usePaintedTheme } from './usePaintedTheme.ts';

interface Ui2LookProps extends Ui2Preferences {
  children: ReactNode;
}

/** Draws the whole page in a theme. */
export function Ui2Look({ theme: wanted, appearance, children }: Ui2LookProps) {
  // Use this id below, not `wanted`, so that appearance and styles stay in step with the colours
  // that the hook reports.
  const { id: theme } = usePaintedTheme(wanted);
  return (
    <SkinProvider skinOverride="default" appearanceOverride={ui2ThemeAppearance(theme, appearance)}>
      <Ui2StyleLoader theme={theme}>
        <MotionConfig reducedMotion="always">{children}</MotionConfig>
      </Ui2StyleLoader>
    </SkinProvider>
  );
}
