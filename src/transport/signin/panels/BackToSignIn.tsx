/*
 * Draws a link that leads from another form back to the account form. It sets only the mode, so
 * what was typed stays in the store.
 */
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { useLogin } from '../LoginContext.ts';

export function BackToSignIn() {
  const { t } = useTranslation();
  const { store } = useLogin();
  return (
    <Button
      variant="link"
      className="justify-self-center"
      onClick={() => store.setState({ mode: 'account' })}
    >
      {t('login.backToSignIn')}
    </Button>
  );
}
