/*
 * Renders a dropdown with one radio group for the palette, one for the display mode and a link to
 * the full appearance settings. Both groups take their current value from `useThemeChoice` and
 * hand a change to its `choose`, naming only the part that changes, so picking a palette doesn't
 * mention the mode. When the mode is fixed, the mode items are disabled but the palettes stay
 * available. With `iconOnly`, the visible label moves into a tooltip, while the accessible label
 * is the same in both forms.
 */
import '#ui/styles/swatches.css';
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { PaletteIcon } from '#ui/icons/icons.ts';
import type { Appearance } from '../ids.ts';
import { themes, type ThemeId } from './themes.ts';
import { displayModes, useThemeChoice } from './useThemeChoice.ts';

/** Shows a menu for colours and display mode, for the header of a page. */
export function ThemeMenu({ iconOnly = false }: { iconOnly?: boolean }) {
  const { t } = useTranslation();
  const choice = useThemeChoice();
  // There may be no choice to offer, and then the header shows no button at all. The return has to
  // stay below the hooks, because React needs the same hooks in the same order at every render.
  if (!choice) return null;

  return (
    <DropdownMenu.Root>
      <DropdownMenu.Trigger>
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
      </DropdownMenu.Trigger>
      <DropdownMenu.Content className="vl-ui2-theme-menu">
        <DropdownMenu.Label>{t('ui2.palette')}</DropdownMenu.Label>
        <DropdownMenu.RadioGroup
          value={choice.theme.id}
          onValueChange={(id) => choice.choose({ theme: id as ThemeId })}
        >
          {themes.map(({ id, nameKey }) => (
            <DropdownMenu.RadioItem key={id} value={id} mark="check">
              <span
                className="vl-ui2-swatch size-3.5 rounded-full border border-ink/15 bg-swatch"
                data-ui2-option={id}
              />
              {t(nameKey)}
            </DropdownMenu.RadioItem>
          ))}
        </DropdownMenu.RadioGroup>
        <DropdownMenu.Separator />
        <DropdownMenu.Label>{t('ui2.displayMode')}</DropdownMenu.Label>
        <DropdownMenu.RadioGroup
          value={choice.mode}
          onValueChange={(mode) => choice.choose({ appearance: mode as Appearance })}
        >
          {displayModes.map(({ id, labelKey, Icon }) => (
            <DropdownMenu.RadioItem key={id} value={id} mark="check" disabled={choice.modeIsFixed}>
              <Icon size={14} />
              {t(labelKey)}
            </DropdownMenu.RadioItem>
          ))}
        </DropdownMenu.RadioGroup>
        <DropdownMenu.Separator />
        <DropdownMenu.Item asChild>
          <Link to={appRoutes.settingsAppearance}>{t('ui2.skins.more')}</Link>
        </DropdownMenu.Item>
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
