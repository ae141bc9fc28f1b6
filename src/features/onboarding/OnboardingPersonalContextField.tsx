/*
 * Combines a text area with a character counter and buttons that add beginnings of sentences.
 * Typing and pressing a button both end in `onChange`, so the parent holds the only copy of the
 * text.
 */
import { useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { OnboardingSectionLabel } from './OnboardingSectionLabel.tsx';
import { useOnboardingCopy } from './useOnboardingCopy.ts';

/**
 * Shared by the text area, the counter and `appendPrompt`. The `maxLength` attribute limits only
 * what the user types, so text that is added by code must be cut separately.
 */
const maxContextLength = 2048;

/** Adds the beginning of a sentence on a new line, for the user to complete. */
const appendPrompt = (text: string, prompt: string): string =>
  `${text && `${text}\n`}${prompt} `.slice(0, maxContextLength);

interface OnboardingPersonalContextFieldProps {
  value: string;
  onChange: (text: string) => void;
}

/** Lets the user write about themselves, and offers beginnings of sentences. */
export function OnboardingPersonalContextField({
  value,
  onChange,
}: OnboardingPersonalContextFieldProps) {
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  const field = useRef<HTMLTextAreaElement>(null);
  return (
    <div className="grid gap-3">
      <TextArea
        ref={field}
        rows={7}
        maxLength={maxContextLength}
        aria-label={t('onboard.personalContext')}
        placeholder={t('onboard.personalContext')}
        value={value}
        onChange={(event) => onChange(event.target.value)}
      />
      <OnboardingSectionLabel aside={`${value.length} / ${maxContextLength}`}>
        {copy.optional}
      </OnboardingSectionLabel>
      <div className="flex flex-wrap gap-2">
        {Object.values(copy.prompts).map((prompt) => (
          <Button
            key={prompt}
            variant="secondary"
            className="rounded-full py-1.5"
            onClick={() => {
              onChange(appendPrompt(value, prompt));
              // The press moved the focus to the button, so return it to the text for the user to
              // go on writing.
              field.current!.focus();
            }}
          >
            {prompt}
          </Button>
        ))}
      </div>
    </div>
  );
}
