import { languageLabel } from '#i18n/languageLabel.ts';
import { useTranslation } from '#i18n/texts.ts';
import { LanguagesIcon } from '#ui/icons/icons.ts';

export interface LanguageSelectProps {
  /** Languages of the translations. */
  languages: readonly string[];
  /** Language of the chosen translation. Empty for the original text. */
  value: string;
  onChange: (language: string) => void;
  disabled?: boolean;
}

/** Lets the user choose between an original text and its translations. Shows nothing if there are no translations. */
export function LanguageSelect({
  label,
  languages,
  value,
  onChange,
  disabled = false,
}: LanguageSelectProps & { label: string }) {
  const { t } = useTranslation();
  if (languages.length === 0) return null;
  return (
    <label className="inline-flex items-center gap-2 text-sm text-muted">
      <LanguagesIcon size={16} />
      <select
        className="vl-input w-auto py-1"
        aria-label={label}
        value={languages.includes(value) ? value : ''}
        disabled={disabled}
        onChange={(event) => onChange(event.currentTarget.value)}
      >
        <option value="">{t('conference.translation.original')}</option>
        {languages.map((language) => (
          <option key={language} value={language}>
            {languageLabel(language)}
          </option>
        ))}
      </select>
    </label>
  );
}
