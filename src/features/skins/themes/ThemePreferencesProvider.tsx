import { useEffect, useMemo, type ReactNode } from 'react';
import {
  followThemePreferences,
  updateThemePreferences,
  useThemePreferencesStore,
} from './preferences.ts';
import { ThemedPage } from './ThemedPage.tsx';
import { ThemePreferencesContext } from './useThemePreferences.ts';

/** Gives the tree below it the look that the user chose. */
export function ThemePreferencesProvider({ children }: { children: ReactNode }) {
  const preferences = useThemePreferencesStore();
  const access = useMemo(() => ({ ...preferences, update: updateThemePreferences }), [preferences]);
  useEffect(followThemePreferences, []);
  return (
    <ThemePreferencesContext value={access}>
      <ThemedPage {...preferences}>{children}</ThemedPage>
    </ThemePreferencesContext>
  );
}
