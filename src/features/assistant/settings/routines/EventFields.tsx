/*
 * Edits the keywords of a routine that is started by an event. The keywords belong to the
 * surrounding form and are changed through `change`, while the word being typed stays in local
 * state until `add` moves it into the list.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { hasLeftField } from '#ui/environment/hasLeftField.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { TextField } from '#ui/form/TextField.tsx';
import { XIcon } from '#ui/icons/icons.ts';
import { addRoutineKeyword, routineLimits, type RoutinePartProps } from './routineForm.ts';

export function EventFields({ form: { keywords }, change }: RoutinePartProps) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const isFull = keywords.length >= routineLimits.keywords;

  // Runs on Enter and when the user leaves the field, so that a word typed without Enter still
  // gets into the routine.
  function add(): void {
    change({ keywords: addRoutineKeyword(keywords, typed) });
    setTyped('');
  }

  // A keyword serves as its own key and is removed by value, so the list must not contain
  // duplicates. Removing `budget` from `budget, launch` leaves `launch`.
  return (
    <div className="grid gap-2">
      <TextField
        label={t('assistant.settings.routines.form.keywords')}
        placeholder={t(
          `assistant.settings.routines.form.${isFull ? 'keywordLimit' : 'keywordPlaceholder'}`,
        )}
        maxLength={routineLimits.keyword}
        disabled={isFull}
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
        onKeyDown={(event) => {
          // While an input method is composing, Enter confirms the suggested characters and must
          // not add a half-finished word.
          if (event.key !== 'Enter' || isComposing(event.nativeEvent)) return;
          // Without this, Enter would also submit the routine form around this field.
          event.preventDefault();
          add();
        }}
        onBlur={(event) => hasLeftField(event) && add()}
      />
      {keywords.length > 0 && (
        <ul className="flex flex-wrap gap-1.5">
          {keywords.map((keyword) => (
            <li
              key={keyword}
              className="flex max-w-full items-center rounded-full bg-surface pl-3 text-sm"
            >
              <span className="truncate">{keyword}</span>
              <IconButton
                aria-label={t('assistant.settings.routines.form.keywordRemove', { keyword })}
                className="size-8 rounded-full text-faint hover:text-danger"
                onClick={() => change({ keywords: keywords.filter((each) => each !== keyword) })}
              >
                <XIcon size={13} />
              </IconButton>
            </li>
          ))}
        </ul>
      )}
      <p className="text-xs text-muted">{t('assistant.settings.routines.form.keywordsHint')}</p>
    </div>
  );
}
