/*
 * Connects one form's code in the store with a digit field and a send button. Typing goes through
 * changeForm, while the button calls sendCode for the same form and then waits for the cooldown.
 */
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { codeDigits } from '../identifier.ts';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { changeForm } from '../loginStore.ts';
import { cooldownOf, sendCode, type FormWithCode } from '../sendCode.ts';
import { DigitField } from './DigitField.tsx';

/** The code of a form, beside the button that has it sent. */
export function CodeField({ form }: { form: FormWithCode }) {
  const { t } = useTranslation();
  const login = useLogin();
  const { code } = useLoginState((state) => state[form]);
  const sending = useLoginState((state) => state.sendingCode);
  // While seconds are left, the button is disabled and counts them down in its label; at 0 it
  // offers to send again. The cooldown comes from the login object, not from this component, so
  // drawing the field anew doesn't restart it.
  const [seconds] = cooldownOf(login, form);
  return (
    <DigitField
      label={t('login.code')}
      placeholder={t('login.codePlaceholder')}
      autoComplete="one-time-code"
      digits={codeDigits}
      value={code}
      onChange={(typed) => changeForm(login.store, form, { code: typed })}
      action={
        <Button
          variant="ghost"
          size="sm"
          className="text-accent tabular-nums"
          loading={sending}
          disabled={seconds > 0}
          onClick={() => void sendCode(login, form)}
        >
          {seconds > 0 ? t('login.resendIn', { seconds }) : t('login.sendCode')}
        </Button>
      }
    />
  );
}
