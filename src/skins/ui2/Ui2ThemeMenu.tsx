/*
 * Draws a menu with two groups of choices, the palette and the display mode, followed by a link to
 * the full appearance settings. It holds no state: useThemeChoice supplies the current values, and
 * each pick goes back through its `choose` with just the field that changed. The checked entries
 * then follow from the hook's next value.
 */
import '#ui/styles/swatches.css';
import { Link } from 'react-router';
import { appRoutes } from '#app/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { Menu } from '#ui/base/Menu.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { PaletteIcon } from '#ui/icons/icons.ts';
import type { Appearance } from '../ids.ts';
import { ui2Themes, type Ui2ThemeId } from './themes.ts';
import { displayModes, useThemeChoice } from './useThemeChoice.ts';

/** A menu to change the colours and the display mode from the head of a page. */
export function Ui2ThemeMenu({ iconOnly = false }: { iconOnly?: boolean }) {
  const { t } = useTranslation();
  const choice = useThemeChoice();
  // Without a theme choice there is nothing to switch, so the trigger is left out as well.
  if (!choice) return null;

  // With `iconOnly` the visible text is dropped and a tooltip takes its place, while the label for
  // screen readers is set in both forms. The menu reports a pick as a plain string; the casts hold
  // because the values come solely from `ui2Themes` and `displayModes`. If `modeIsFixed` is set,
  // the modes remain listed but can't be picked.
  return (
    <Menu.Root>
      <Menu.Trigger asChild>
        <Button
          variant="ghost"
          size={iconOnly ? 'icon-sm' : 'sm'}
          tooltip={iconOnly && t('ui2.appearance')}
          aria-label={t('ui2.switchAppearance')}
          className="vl-ui2-theme-trigger"
        >
          <PaletteIcon size={16} />
          {!iconOnly && t('ui2.appearance')}
        </Button>
      </Menu.Trigger>
      <Menu.Content className="vl-ui2-theme-menu">
        <Menu.Label>{t('ui2.palette')}</Menu.Label>
        <Menu.Choices
          value={choice.theme.id}
          onValueChange={(id) => choice.choose({ theme: id as Ui2ThemeId })}
        >
          {ui2Themes.map(({ id, nameKey }) => (
            <Menu.Choice key={id} value={id}>
              <span
                className="vl-ui2-swatch size-3.5 rounded-full border border-ink/15 bg-swatch"
                data-ui2-option={id}
              />
              {t(nameKey)}
            </Menu.Choice>
          ))}
        </Menu.Choices>
        <Menu.Separator />
        <Menu.Label>{t('ui2.displayMode')}</Menu.Label>
        <Menu.Choices
          value={choice.mode}
          onValueChange={(mode) => choice.choose({ appearance: mode as Appearance })}
        >
          {displayModes.map(({ id, labelKey, Icon }) => (
            <Menu.Choice key={id} value={id} disabled={choice.modeIsFixed}>
              <Icon size={14} />
              {t(labelKey)}
            </Menu.Choice>
          ))}
        </Menu.Choices>
        <Menu.Separator />
        <Menu.Item asChild>
          <Link to={appRoutes.settingsAppearance}>{t('ui2.skins.more')}</Link>
        </Menu.Item>
      </Menu.Content>
    </Menu.Root>
  );
}
