/*
 * Connects the preferences store to the page: a change in the store reaches the context and
 * `ThemedPage` in the same render.
 */
import { useEffect, useMemo, type ReactNode } from 'react';
import {
  followThemePreferences,
  updateThemePreferences,
  useThemePreferencesStore,
} from './preferences.ts';
import { ThemedPage } from './ThemedPage.tsx';
import { ThemePreferencesContext } from './useThemePreferences.ts';

/** Shows the children in the theme that the user has chosen. */
export function ThemePreferencesProvider({ children }: { children: ReactNode }) {
  const preferences = useThemePreferencesStore();
  // The context value stays the same object until the preferences change, so other renders don't
  // update its readers.
  const access = useMemo(() => ({ ...preferences, update: updateThemePreferences }), [preferences]);
  // The function returned by `followThemePreferences` serves as the cleanup, so following ends on
  // unmount.
  useEffect(followThemePreferences, []);
  return (
    <ThemePreferencesContext value={access}>
      <ThemedPage {...preferences}>{children}</ThemedPage>
    </ThemePreferencesContext>
  );
}
