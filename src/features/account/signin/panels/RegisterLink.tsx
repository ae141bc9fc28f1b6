import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { canRegister, registrationLabel } from '../capabilities.ts';
import { useLogin } from '../LoginContext.ts';
import { showMode } from '../showMode.ts';

/** For somebody who has no account yet. */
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
