import { MotionConfig } from 'motion/react';
import { useEffect, useMemo, type ReactNode } from 'react';
import { Ui2Context } from '#ui/environment/ui2.ts';
import { SkinProvider } from '../SkinProvider.tsx';
import {
  followUi2Preferences,
  updateUi2Preferences,
  useUi2PreferencesStore,
} from './preferences.ts';
import { ui2ThemeAppearance } from './themes.ts';
import { Ui2StyleLoader } from './Ui2StyleLoader.tsx';
import { usePaintedTheme } from './usePaintedTheme.ts';
import { Ui2PreferencesContext } from './useUi2Preferences.ts';

/** Gives the tree below it the look that the user chose. */
export function Ui2PreferencesProvider({ children }: { children: ReactNode }) {
  const preferences = useUi2PreferencesStore();
  const access = useMemo(() => ({ ...preferences, update: updateUi2Preferences }), [preferences]);
  const { id: theme } = usePaintedTheme(preferences.theme);
  useEffect(followUi2Preferences, []);

  return (
    <Ui2PreferencesContext value={access}>
      <Ui2Context value="modern">
        <SkinProvider
          skinOverride="default"
          appearanceOverride={ui2ThemeAppearance(theme, preferences.appearance)}
        >
          <Ui2StyleLoader theme={theme}>
            <MotionConfig reducedMotion="always">{children}</MotionConfig>
          </Ui2StyleLoader>
        </SkinProvider>
      </Ui2Context>
    </Ui2PreferencesContext>
  );
}
