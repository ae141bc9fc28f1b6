import { useSkinStore } from '#features/skins/skinStore.ts';
import { useThemePreferences } from '#features/skins/themes/useThemePreferences.ts';
import { Button } from '#ui/base/Button.tsx';
import { MoonIcon, SunIcon } from '#ui/icons/icons.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';

/** Changes the real appearance, which the whole application follows. */
export function AppearanceButton() {
  const isDark = useSkinContext().appearance === 'dark';
  const preferences = useThemePreferences();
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
      onClick={change}
    >
      <Icon size={16} />
    </Button>
  );
}
