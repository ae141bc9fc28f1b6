import { createContext, useContext } from 'react';
import type { ThemePreferences } from './preferences.ts';

interface ThemePreferencesAccess extends ThemePreferences {
  /** Lays the change over the preferences and keeps them on this device. */
  update(change: Partial<ThemePreferences>): true;
}

export const ThemePreferencesContext = createContext<ThemePreferencesAccess | undefined>(undefined);

/** The chosen look and how to change it; nothing outside the provider. */
export const useThemePreferences = (): ThemePreferencesAccess | undefined =>
  useContext(ThemePreferencesContext);
