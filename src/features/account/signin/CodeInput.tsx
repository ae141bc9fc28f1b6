import { useLayoutEffect, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DigitField } from './DigitField.tsx';
import { codeDigits } from './identifier.ts';

interface CodeInputProps {
  value: string;
  onChange: (code: string) => void;
  sending: boolean;
  /** Seconds until another code can be sent. */
  secondsLeft: number;
  disabled?: boolean;
  onSend: () => void;
}

/** Input for a one-time code, with a button that sends the code to the user. */
export function CodeInput({
  value,
  onChange,
  sending,
  secondsLeft,
  disabled = false,
  onSend,
}: CodeInputProps) {
  const { t } = useTranslation();
  const field = useRef<HTMLInputElement>(null);
  const focusedWhenAsked = useRef<Element>(null);
  const sent = secondsLeft > 0;

  // Focus the input after the code was sent, unless the user has moved to another field in the meantime.
  useLayoutEffect(() => {
    if (sent && document.activeElement === focusedWhenAsked.current) field.current?.focus();
  }, [sent]);

  return (
    <DigitField
      ref={field}
      label={t('login.code')}
      placeholder={t('login.codePlaceholder')}
      name="code"
      autoComplete="one-time-code"
      digits={codeDigits}
      value={value}
      onChange={onChange}
      action={
        <Button
          variant="ghost"
          size="sm"
          className="text-accent tabular-nums"
          loading={sending}
          disabled={disabled || sent}
          onClick={() => {
            focusedWhenAsked.current = document.activeElement;
            onSend();
          }}
        >
          {sent ? t('login.resendIn', { seconds: secondsLeft }) : t('login.sendCode')}
        </Button>
      }
    />
  );
}
