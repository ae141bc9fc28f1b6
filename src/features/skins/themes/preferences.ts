import { create } from 'zustand';
import { storedText } from '#base/stored.ts';
import { isAppearance } from '../appearance.ts';
import type { Appearance } from '../ids.ts';
import { readStoredAppearance } from '../skinStore.ts';
import { getTheme, type ThemeId } from './themes.ts';

/** The theme and the appearance that the user has chosen. */
export interface ThemePreferences {
  theme: ThemeId;
  appearance: Appearance;
}

/** Older versions of the client stored the appearance separately. That value is the default here. */
export const defaultThemePreferences: ThemePreferences = {
  theme: getTheme().id,
  appearance: readStoredAppearance(),
};

const stored = storedText('vorlane.ui2.preferences');

/** Reads stored preferences. Missing or unknown values are replaced with the defaults. */
export function parseThemePreferences(text?: string | null): ThemePreferences {
  if (!text) return defaultThemePreferences;
  try {
    const { theme, appearance } = JSON.parse(text);
    return {
      theme: getTheme(theme).id,
      appearance: isAppearance(appearance) ? appearance : defaultThemePreferences.appearance,
    };
  } catch {
    return defaultThemePreferences;
  }
}

export const readThemePreferences = (): ThemePreferences => parseThemePreferences(stored.read());

/** The current preferences. `followThemePreferences` adopts changes from other tabs. */
export const useThemePreferencesStore = create<ThemePreferences>()(readThemePreferences);

export function updateThemePreferences(change: Partial<ThemePreferences>): true {
  useThemePreferencesStore.setState(change);
  stored.write(JSON.stringify(useThemePreferencesStore.getState()));
  return true;
}

/** Adopts the preferences that the user changes in other tabs. Returns a function that stops this. */
export const followThemePreferences = (): (() => void) =>
  stored.follow(() => useThemePreferencesStore.setState(readThemePreferences()));
