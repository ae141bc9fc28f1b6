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

/** What the theme controls show as chosen, and how they choose. Nothing outside the preferences. */
export function useThemeChoice() {
  const preferences = useThemePreferences();
  if (!preferences) return undefined;
  const theme = getTheme(preferences.theme);
  return {
    theme,
    mode: themeAppearance(theme.id, preferences.appearance),
    /** The theme is drawn in one appearance only. */
    modeIsFixed: theme.appearances.length === 1,
    choose: preferences.update,
  };
}
