/*
 * Renders the settings section in which the user picks a palette and a display mode.
 * `useThemeChoice` supplies the current values and `choose`, which gets only the part that
 * changes. A palette that fixes the mode disables the mode buttons and adds a line that explains
 * this. Apart from the display, the section reports the supported themes to the service once the
 * user is signed in.
 */
import '#ui/styles/swatches.css';
import { useEffect } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { themesApi } from '#features/skins/api.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { CheckIcon, CircleIcon } from '#ui/icons/icons.ts';
import { themes, type Theme } from './themes.ts';
import { displayModes, useThemeChoice } from './useThemeChoice.ts';

interface ThemeButtonProps {
  theme: Theme;
  chosen: boolean;
  /**
   * The section binds the theme id to this callback, so the button doesn't need to know how a
   * choice is saved.
   */
  onChoose: () => void;
}

/**
 * The pressed state reaches assistive technology through `aria-pressed`, and the same attribute
 * switches the border and shadow. The icon shows the state without relying on colour.
 */
function ThemeButton({ theme, chosen, onChoose }: ThemeButtonProps) {
  const { t } = useTranslation();
  // The name starts with a capital because JSX would treat a lowercase name as an HTML element.
  const Mark = chosen ? CheckIcon : CircleIcon;
  return (
    <button
      type="button"
      data-ui2-option={theme.id}
      aria-pressed={chosen}
      onClick={onChoose}
      className="flex flex-col gap-1 rounded-lg border border-line bg-panel p-2.5 text-left transition-colors hover:border-line-strong aria-pressed:border-accent aria-pressed:shadow-md"
    >
      <span
        aria-hidden
        className="mb-1.5 flex h-12 w-full overflow-hidden rounded-md border border-line bg-swatch-ground"
      >
        <span className="flex-4" />
        <span className="flex-2 bg-swatch/30" />
        <span className="flex-1 bg-swatch" />
      </span>
      <span className="flex w-full items-center gap-2">
        <b className="min-w-0 flex-1 font-semibold wrap-anywhere">{t(theme.nameKey)}</b>
        <Mark size={16} className={chosen ? 'text-accent' : 'text-line-strong'} />
      </span>
      <span className="text-xs text-muted">{t(theme.descriptionKey)}</span>
    </button>
  );
}

/** Shows the settings for colours and display mode. */
export function ThemeSection() {
  const { t } = useTranslation();
  const choice = useThemeChoice();
  // Selecting this one field means that other changes in the auth store don't render the section
  // again.
  const signedIn = useAuthStore((session) => session.authed);
  // The effect runs again when the user signs in while the section is open. It stands above the
  // early return, so the report is sent even if there is nothing to show. A failed request is
  // ignored and doesn't disturb the settings.
  useEffect(() => {
    // This request reports to the service which themes the client can show. The response is not needed.
    if (signedIn) themesApi.listThemes().catch(() => {});
  }, [signedIn]);
  if (!choice) return null;
  // The list below marks the chosen theme with `theme === current`. This compares objects, so
  // `current` must be the entry of `themes` itself; a copy with the same id would leave every
  // button unmarked.
  const { theme: current, mode, modeIsFixed, choose } = choice;

  return (
    <section aria-labelledby="ui2-theme-heading" className="vl-ui2-theme-section grid gap-6">
      <header>
        <h2 id="ui2-theme-heading" className="text-base font-semibold">
          {t('ui2.sectionTitle')}
        </h2>
        <p className="mt-1 text-muted">{t('ui2.sectionHint')}</p>
      </header>
      <div>
        <h3 className="mb-2.5 font-medium">{t('ui2.palette')}</h3>
        <fieldset
          aria-label={t('ui2.palette')}
          className="grid min-w-0 grid-cols-[repeat(auto-fill,minmax(9.5rem,1fr))] gap-3"
        >
          {themes.map((theme) => (
            <ThemeButton
              key={theme.id}
              theme={theme}
              chosen={theme === current}
              onChoose={() => choose({ theme: theme.id })}
            />
          ))}
        </fieldset>
      </div>
      <fieldset>
        <legend className="mb-2.5 font-medium">{t('ui2.displayMode')}</legend>
        <div className="flex flex-wrap gap-2">
          {displayModes.map(({ id, labelKey, Icon }) => (
            <Button
              key={id}
              variant={id === mode ? 'primary' : 'outline'}
              aria-pressed={id === mode}
              disabled={modeIsFixed}
              onClick={() => choose({ appearance: id })}
            >
              <Icon size={15} />
              {t(labelKey)}
            </Button>
          ))}
        </div>
        {modeIsFixed && (
          <p className="mt-2.5 text-xs text-muted">
            {t('ui2.skins.lightOnlyPalette', { name: t(current.nameKey) })}
          </p>
        )}
      </fieldset>
    </section>
  );
}
