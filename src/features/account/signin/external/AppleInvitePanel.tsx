/*
 * Lets a new user add an invite code and run the Apple sign-in again. The submit goes through
 * `openExternalWay` to `signInWithApple`, which reads the code from the `newcomer` form and reuses
 * the stored ticket until it expires, so Apple needn't be asked twice.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { InviteCodeField } from '../panels/InviteCodeField.tsx';
import { LoginForm } from '../panels/LoginForm.tsx';
import { AppleSignInButton } from './AppleSignInButton.tsx';
import { openExternalWay } from './openExternalWay.ts';

/** Asks for an invite code, which the service requires for a new account after the sign-in with Apple. */
export function AppleInvitePanel() {
  const { t } = useTranslation();
  const login = useLogin();
  const runningMethod = useLoginState((state) => state.runningMethod);
  // Dropping the ticket as well makes the next attempt start with Apple's authorization.
  const cancel = () =>
    login.store.setState({
      appleNeedsInvite: false,
      appleTicket: undefined,
      inviteDemanded: false,
    });
  return (
    <LoginForm onSubmit={() => openExternalWay(login, 'apple')}>
      <InviteCodeField form="newcomer" required />
      <AppleSignInButton type="submit" busy={runningMethod === 'apple'} />
      <Button
        variant="link"
        className="justify-self-center"
        disabled={runningMethod === 'apple'}
        onClick={cancel}
      >
        {t('common.back')}
      </Button>
    </LoginForm>
  );
}
