import { createContext, useContext } from 'react';
import type { ThemePreferences } from './preferences.ts';

interface ThemePreferencesAccess extends ThemePreferences {
  /** Changes some of the preferences, and stores them on this device. */
  update(change: Partial<ThemePreferences>): true;
}

export const ThemePreferencesContext = createContext<ThemePreferencesAccess | undefined>(undefined);

/** Returns the user's preferences and a function that changes them. Undefined outside `ThemePreferencesProvider`. */
export const useThemePreferences = (): ThemePreferencesAccess | undefined =>
  useContext(ThemePreferencesContext);
