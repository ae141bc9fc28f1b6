/*
 * Form for signing in with a one-time code. The contact and the code live in the store under
 * `sms`, but the invite code lives under `newcomer`, because `sms` has no such field. On
 * submission, `signInWithCode` gets only the page's context.
 */
import { useTranslation } from '#i18n/texts.ts';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import { isEmailAddress } from '../identifier.ts';
import { asksForInviteCode } from '../invitation.ts';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { signInWithCode } from '../signInWithCode.ts';
import { CodeField } from './CodeField.tsx';
import { IdentifierField } from './IdentifierField.tsx';
import { InviteCodeField } from './InviteCodeField.tsx';
import { LoginForm } from './LoginForm.tsx';
import { OtherMethods } from './OtherMethods.tsx';
import { RegisterLink } from './RegisterLink.tsx';
import { SubmitButton } from './SubmitButton.tsx';

export function CodePanel() {
  const { t } = useTranslation();
  const login = useLogin();
  const state = useLoginState((all) => all);
  // An email address hides the invite code even if the service has demanded one. For a phone
  // number, the demand or the configuration decides, and a demand also makes the field required.
  const asksForInvite =
    !isEmailAddress(plainIdentifier(state.sms.identifier)) &&
    asksForInviteCode(state, login.referral);
  return (
    <LoginForm onSubmit={() => signInWithCode(login)}>
      <IdentifierField form="sms" />
      <CodeField form="sms" />
      {asksForInvite && <InviteCodeField form="newcomer" required={state.inviteDemanded} />}
      <SubmitButton>{t('login.signIn')}</SubmitButton>
      <div className="flex">
        <RegisterLink />
      </div>
      <OtherMethods />
    </LoginForm>
  );
}
