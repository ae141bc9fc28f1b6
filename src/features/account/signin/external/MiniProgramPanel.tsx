/*
 * Offers the sign-in through the mini program and a way out to the other methods. The submit goes
 * through `openExternalWay` to `signInWithMiniProgram`, while the second button just sets
 * `showsOtherMethods` in the shared store.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { LoginForm } from '../panels/LoginForm.tsx';
import { openExternalWay } from './openExternalWay.ts';

/** Sign-in form inside the WeChat mini program, which knows the user's phone number. */
export function MiniProgramPanel() {
  const { t } = useTranslation();
  const login = useLogin();
  // Disables both buttons, so that the user can't submit again or switch methods during this
  // attempt.
  const opening = useLoginState((state) => state.runningMethod === 'miniProgram');
  return (
    <LoginForm onSubmit={() => openExternalWay(login, 'miniProgram')}>
      <p className="text-muted">{t('miniProgramAuth.description')}</p>
      <Button type="submit" size="lg" disabled={opening} aria-busy={opening}>
        {t(opening ? 'miniProgramAuth.opening' : 'miniProgramAuth.signIn')}
      </Button>
      <Button
        variant="secondary"
        size="lg"
        disabled={opening}
        onClick={() => login.store.setState({ showsOtherMethods: true })}
      >
        {t('miniProgramAuth.otherMethods')}
      </Button>
    </LoginForm>
  );
}
