import type { TextKey } from '#i18n/keys.ts';
import { LaptopIcon, MoonIcon, SunIcon, type IconComponent } from '#ui/icons/icons.ts';
import type { Appearance } from '../ids.ts';
import { getTheme, themeAppearance } from './themes.ts';
import { useThemePreferences } from './useThemePreferences.ts';

interface DisplayMode {
  id: Appearance;
  labelKey: TextKey;
  Icon: IconComponent;
}

export const displayModes: readonly DisplayMode[] = [
  { id: 'light', labelKey: 'skin.appearance_light', Icon: SunIcon },
  { id: 'dark', labelKey: 'skin.appearance_dark', Icon: MoonIcon },
  { id: 'system', labelKey: 'skin.appearance_system', Icon: LaptopIcon },
];

/**
 * Returns the chosen theme and display mode, and a function that changes them. Undefined outside
 * `ThemePreferencesProvider`.
 */
export function useThemeChoice() {
  const preferences = useThemePreferences();
  if (!preferences) return undefined;
  const theme = getTheme(preferences.theme);
  return {
    theme,
    mode: themeAppearance(theme.id, preferences.appearance),
    /** Whether the theme supports only one appearance. */
    modeIsFixed: theme.appearances.length === 1,
    choose: preferences.update,
  };
}
