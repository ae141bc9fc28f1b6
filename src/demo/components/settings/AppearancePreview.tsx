/*
 * Connects a row of buttons to the theme preferences and adds a language select without effect.
 * The chosen appearance isn't kept here: a click calls update, and the pressed state and check
 * mark follow from the preferences that the hook returns.
 */
import { SettingsCard } from '#features/settings/SettingsCard.tsx';
import { SettingsRow } from '#features/settings/SettingsRow.tsx';
import { useThemePreferences } from '#features/skins/themes/useThemePreferences.ts';
import { Button } from '#ui/base/Button.tsx';
import { CheckIcon, GlobeIcon, LaptopIcon, MoonIcon, SunIcon } from '#ui/icons/icons.ts';
import { ChoiceField } from './ChoiceField.tsx';

/**
 * The const assertion keeps the ids as literal types, so update receives 'light', 'dark' or
 * 'system' rather than any string.
 */
const appearances = [
  { id: 'light', label: '浅色', Icon: SunIcon },
  { id: 'dark', label: '深色', Icon: MoonIcon },
  { id: 'system', label: '跟随系统', Icon: LaptopIcon },
] as const;

/**
 * Chinese stands first and is therefore what ChoiceField shows initially.
 */
const languages = {
  zh: '简体中文',
  en: 'English',
  ja: '日本語',
  ko: '한국어',
  fr: 'Français',
  es: 'Español',
};

/** Shows the settings for appearance and language. Only the appearance takes effect. */
export function AppearancePreview({ glass }: { glass: boolean }) {
  const preferences = useThemePreferences();
  return (
    <SettingsCard glass={glass}>
      <div className="grid gap-3 p-4">
        <h3 className="font-semibold">显示外观</h3>
        <fieldset aria-label="显示外观" className="flex flex-wrap gap-2">
          {appearances.map(({ id, label, Icon }) => {
            // While there are no preferences, this is false for all three buttons, and a click
            // does nothing.
            const current = preferences?.appearance === id;
            return (
              <Button
                key={id}
                variant="outline"
                aria-pressed={current}
                onClick={() => preferences?.update({ appearance: id })}
              >
                <Icon size={15} />
                {label}
                {current && <CheckIcon size={15} />}
              </Button>
            );
          })}
        </fieldset>
      </div>
      <SettingsRow
        icon={GlobeIcon}
        label="界面语言"
        action={<ChoiceField label="界面语言" choices={languages} />}
      />
    </SettingsCard>
  );
}
