/*
 * Collects the phone number, the code and, if needed, an invite code for a new WeChat user. The
 * fields work on the `newcomer` form in the shared store, and `bindPhone` reads that form on
 * submit, so the submit handler passes no values itself.
 */
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { DigitField } from '../DigitField.tsx';
import { phoneDigits } from '../identifier.ts';
import { asksForInviteCode } from '../invitation.ts';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { changeForm } from '../loginStore.ts';
import { CodeField } from '../panels/CodeField.tsx';
import { InviteCodeField } from '../panels/InviteCodeField.tsx';
import { LoginForm } from '../panels/LoginForm.tsx';
import { SubmitButton } from '../panels/SubmitButton.tsx';
import { bindPhone } from './bindPhone.ts';

/** Asks for a phone number, which the service requires for a new account after the sign-in with WeChat. */
export function WechatBindingPanel() {
  const { t } = useTranslation();
  const login = useLogin();
  const { store, referral, returnTo, navigate } = login;
  const { identifier } = useLoginState((state) => state.newcomer);
  // Together with the referral, this decides whether the invite field appears; where it appears,
  // it is required.
  const inviteDemanded = useLoginState((state) => state.inviteDemanded);
  const cancel = () => {
    store.setState({ mode: 'sms', inviteDemanded: false });
    // The new history state holds `returnTo` but no `wechatBindTicket`, so the ticket is left
    // behind while the destination of the sign-in is kept. Replacing the entry keeps the Back
    // button from returning to this step.
    void navigate(appRoutes.login, { replace: true, state: { returnTo } });
  };
  return (
    <LoginForm onSubmit={() => bindPhone(login)}>
      <DigitField
        label={t('login.phone')}
        placeholder={t('login.phonePlaceholder')}
        type="tel"
        autoComplete="tel-national"
        digits={phoneDigits}
        value={identifier}
        onChange={(typed) => changeForm(store, 'newcomer', { identifier: typed })}
      />
      <CodeField form="newcomer" />
      {asksForInviteCode({ inviteDemanded }, referral) && (
        <InviteCodeField form="newcomer" required />
      )}
      <SubmitButton>{t('wechatBind.submit')}</SubmitButton>
      <Button variant="link" className="justify-self-center" onClick={cancel}>
        {t('common.back')}
      </Button>
    </LoginForm>
  );
}
