/*
 * Leads from registration and password reset to the mode 'account', for which `shownMode` gives
 * 'sms' if the service accepts only codes.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useLogin } from '../LoginContext.ts';
import { showMode } from '../showMode.ts';

export function BackToSignIn() {
  const { t } = useTranslation();
  const login = useLogin();
  return (
    <Button
      variant="link"
      className="justify-self-start"
      onClick={() => showMode(login, 'account')}
    >
      {t('login.backToSignIn')}
    </Button>
  );
}
