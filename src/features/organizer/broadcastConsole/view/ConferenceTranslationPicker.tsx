/*
 * Shows a menu of languages in which several can be ticked, and reports each change to the parent
 * as a new list. The service's languages and limit are loaded once the picker is shown. They
 * decide which entries appear and when further ones are blocked, while languages already chosen
 * can be removed even at the limit.
 */
import { useId } from 'react';
import { MAX_TRANSCRIPT_OUTPUT_LANGUAGES } from '#features/recorderState/outputLanguages.ts';
import { formatList } from '#i18n/formatList.ts';
import { languageLabel } from '#i18n/languageLabel.ts';
import { useTranslation } from '#i18n/texts.ts';
import { loadSummaryCapabilities } from '#models/summary/capabilities/loadSummaryCapabilities.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { CheckIcon, ChevronDownIcon, LanguagesIcon } from '#ui/icons/icons.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import type { PickerProps } from './pickerProps.ts';

/** Loads the languages into which the service can translate, and how many can be chosen. */
async function loadLanguages() {
  const capabilities = await loadSummaryCapabilities();
  // Without capabilities, the list is empty and the limit undefined, so the code below works
  // without a special case.
  const { supported_output_languages = [], max_output_languages } = capabilities ?? {};
  // Duplicates are removed, because the codes serve as React keys in the menu. The service can
  // lower the limit but not raise it: a missing limit or one of 0 gives the constant, and a larger
  // one is cut down to it.
  return {
    supported: [...new Set(supported_output_languages)],
    max: Math.min(
      max_output_languages || MAX_TRANSCRIPT_OUTPUT_LANGUAGES,
      MAX_TRANSCRIPT_OUTPUT_LANGUAGES,
    ),
  };
}

/** Lets the organizer choose the languages into which a broadcast is translated. */
export function ConferenceTranslationPicker({
  value,
  onChange,
  disabled = false,
  locked = false,
}: PickerProps<string[]>) {
  const { t } = useTranslation();
  const labelId = useId();
  const { value: languages } = useLoaded('languages', loadLanguages);
  // Nothing is shown while loading, or if there is nothing to choose and nothing to remove.
  // Languages chosen earlier keep the picker visible even if the service supports none.
  if (!languages || (languages.supported.length === 0 && value.length === 0)) return null;
  const { supported, max } = languages;
  // The list can be longer than the limit if the service allows fewer languages than were chosen
  // before, hence `>=`.
  const isFull = value.length >= max;

  const title = t('conference.translation.title');
  // Up to two languages are named, and from the third on only their number is shown. With no
  // language, the list gives an empty text, and `||` replaces it.
  const chosen =
    value.length > 2
      ? t('conference.translation.count', { n: value.length })
      : formatList(value.map(languageLabel)) || t('conference.translation.none');
  // False while unlocked. The text is used twice, in the menu and below the button, because the
  // menu can't be opened while the picker is locked.
  const lockedHint = locked && t('conference.translation.locked');
  const hint =
    lockedHint ||
    (supported.length > 0
      ? t('conference.translation.pickerHint', { n: max })
      : t('conference.translation.unavailable'));

  // Builds a new array and leaves `value` unchanged. With ['en', 'fr'], toggling 'en' gives
  // ['fr'], and toggling 'de' gives ['en', 'fr', 'de'], so the order of choice is kept.
  const toggle = (code: string) =>
    onChange(value.includes(code) ? value.filter((each) => each !== code) : [...value, code]);

  return (
    <div className="grid gap-1.5 text-sm">
      <span id={labelId} className="text-xs font-medium text-muted">
        {title}
      </span>
      <DropdownMenu.Root>
        <DropdownMenu.Trigger>
          <Button
            variant="outline"
            size="sm"
            className="justify-self-start"
            aria-label={`${title}：${chosen}`}
            disabled={disabled || locked}
          >
            <LanguagesIcon size={14} />
            {chosen}
            <ChevronDownIcon size={14} />
          </Button>
        </DropdownMenu.Trigger>
        <DropdownMenu.Content aria-labelledby={labelId}>
          {(supported.length > 0 ? supported : value).map((code) => {
            // If no language is supported, the menu lists the chosen ones, so that they can still
            // be removed. An entry then disappears once it is unticked.
            const isChosen = value.includes(code);
            // At the limit, only entries that aren't ticked are disabled. With a limit of 2 and
            // two languages chosen, a third is blocked until one of the two is removed.
            return (
              <DropdownMenu.Item
                key={code}
                role="menuitemcheckbox"
                aria-checked={isChosen}
                disabled={!isChosen && isFull}
                onSelect={(event) => {
                  // Keep the menu open, because most users choose more than one language.
                  event.preventDefault();
                  toggle(code);
                }}
              >
                {languageLabel(code)}
                {isChosen && <CheckIcon size={14} className="ml-auto" />}
              </DropdownMenu.Item>
            );
          })}
          <DropdownMenu.Label>{hint}</DropdownMenu.Label>
        </DropdownMenu.Content>
      </DropdownMenu.Root>
      {lockedHint && <p className="text-xs text-muted">{lockedHint}</p>}
    </div>
  );
}
