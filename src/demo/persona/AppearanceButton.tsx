/*
 * Offers a button that flips the appearance now on screen. The choice goes to the theme
 * preferences if there are any, and to the skin store otherwise.
 */
import { getSkin } from '#features/skins/catalog.ts';
import type { SkinId } from '#features/skins/ids.ts';
import { useSkinStore } from '#features/skins/skinStore.ts';
import { getTheme } from '#features/skins/themes/themes.ts';
import { useThemePreferences } from '#features/skins/themes/useThemePreferences.ts';
import { Button } from '#ui/base/Button.tsx';
import { MoonIcon, SunIcon } from '#ui/icons/icons.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';

/** Switches the whole application between light and dark. */
export function AppearanceButton() {
  const { appearance: shown, skinId } = useSkinContext();
  const isDark = shown === 'dark';
  const preferences = useThemePreferences();
  // Must follow the same distinction as `change`, so that the button reflects what can really be
  // switched. With a single appearance there is nothing to switch to, and the button is disabled.
  const { appearances } = preferences ? getTheme(preferences.theme) : getSkin(skinId as SkinId);
  // The icon shows the target, not the present state: a sun while it is dark.
  const Icon = isDark ? SunIcon : MoonIcon;
  function change(): void {
    const appearance = isDark ? 'light' : 'dark';
    if (preferences) preferences.update({ appearance });
    else useSkinStore.getState().setAppearance(appearance);
  }
  return (
    <Button
      variant="ghost"
      size="icon-sm"
      tooltip
      aria-label={isDark ? '切换浅色' : '切换深色'}
      disabled={appearances.length === 1}
      onClick={change}
    >
      <Icon size={16} />
    </Button>
  );
}
