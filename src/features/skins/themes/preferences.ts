import { create } from 'zustand';
import { storedText } from '#base/stored.ts';
import { isAppearance } from '../appearance.ts';
import type { Appearance } from '../ids.ts';
import { readStoredAppearance } from '../skinStore.ts';
import { getTheme, type ThemeId } from './themes.ts';

/** The look that the user chose. */
export interface ThemePreferences {
  theme: ThemeId;
  appearance: Appearance;
}

/** The appearance may have been chosen in the first-generation interface. */
export const defaultThemePreferences: ThemePreferences = {
  theme: getTheme().id,
  appearance: readStoredAppearance(),
};

const stored = storedText('vorlane.ui2.preferences');

/** The preferences that were stored as this text, with the default for whatever is missing or unknown. */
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

/** The preferences as they are now. Every window of the client follows the others. */
export const useThemePreferencesStore = create<ThemePreferences>()(readThemePreferences);

export function updateThemePreferences(change: Partial<ThemePreferences>): true {
  useThemePreferencesStore.setState(change);
  stored.write(JSON.stringify(useThemePreferencesStore.getState()));
  return true;
}

/** Takes over what another window has chosen. Gives what stops it. */
export const followThemePreferences = (): (() => void) =>
  stored.follow(() => useThemePreferencesStore.setState(readThemePreferences()));
