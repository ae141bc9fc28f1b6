import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { canRegister, registrationLabel } from '../capabilities.ts';
import { useLogin } from '../LoginContext.ts';
import { showMode } from '../showMode.ts';

/** Button that opens the registration form. Hidden if the service doesn't allow registration. */
export function RegisterLink() {
  const { t } = useTranslation();
  const login = useLogin();
  if (!canRegister(login.can)) return null;
  return (
    <Button variant="link" className="shrink text-left" onClick={() => showMode(login, 'register')}>
      {t(registrationLabel(login.can))}
    </Button>
  );
}
