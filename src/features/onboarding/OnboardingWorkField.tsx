/*
 * Asks one question with a row of suggested answers, a text field, or both. The parent owns the
 * answer: a chip and the text field both report through `onChange`, and the new text comes back as
 * `value`. The only state kept here is whether the user has switched to typing.
 */
import { type ReactNode, useId, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { selectText } from '#ui/environment/selectText.ts';
import { ChoiceChip } from '#ui/form/ChoiceChip.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { OnboardingSectionLabel } from './OnboardingSectionLabel.tsx';
import { useOnboardingCopy } from './useOnboardingCopy.ts';

interface OnboardingWorkFieldProps {
  label: string;
  /** Suggested answers. If there are none, the user types the answer. */
  options: readonly string[];
  value: string;
  onChange: (value: string) => void;
  /**
   * A count instead of a flag: the label uses it as its key, so a further rejection mounts the
   * label anew.
   */
  invalidAttempt: number;
}

/** Lets the user choose a suggested answer or type one. */
export function OnboardingWorkField({
  label,
  options,
  value,
  onChange,
  invalidAttempt,
}: OnboardingWorkFieldProps) {
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  const labelId = useId();
  const [custom, setCustom] = useState(false);
  const chosen = value.trim();
  // Blanks count as empty. After one rejected attempt '  ' is marked as invalid, and the first
  // letter typed clears the mark.
  const invalid = invalidAttempt > 0 && !chosen;
  const offersChoice = options.length > 0;
  // An answer that isn't among the suggestions gets its own chip, so it stays visible while the
  // text field is closed. With the options 'Media' and 'Law', 'Sailing' adds a third chip, but
  // 'Law' adds none because the set drops duplicates. During typing there is no such chip, or it
  // would change with each letter.
  const ownAnswer = chosen && !custom ? [chosen] : [];
  const placeholder = offersChoice ? copy.customWork : label;

  let aside: ReactNode = copy.requiredOne;
  if (offersChoice)
    aside = (
      <Button
        variant="link"
        className={custom ? 'invisible' : undefined}
        aria-label={`${label} · ${copy.customWork}`}
        onClick={() => setCustom(true)}
      >
        {copy.customWork}
      </Button>
    );

  return (
    <div role="group" aria-labelledby={labelId} className="grid gap-3">
      <OnboardingSectionLabel key={invalidAttempt} id={labelId} aside={aside} invalid={invalid}>
        {label}
      </OnboardingSectionLabel>
      {offersChoice && (
        <div className="vl-choices">
          {[...new Set([...options, ...ownAnswer])].map((option) => (
            <ChoiceChip
              key={option}
              label={option}
              pressed={option === chosen}
              onClick={() => {
                setCustom(false);
                onChange(option);
              }}
            />
          ))}
        </div>
      )}
      {(custom || !offersChoice) && (
        <TextField
          ref={custom ? selectText : undefined}
          aria-label={label}
          error={invalid && t('common.valueMissing')}
          placeholder={placeholder}
          required
          maxLength={128}
          value={value}
          onChange={(event) => onChange(event.target.value)}
        />
      )}
    </div>
  );
}
