import { appRoutes } from '#routing/paths.ts';
import { Trans } from '#texts/texts.ts';
import { asksForSmsConsent, keepAgreement } from './consent.ts';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { useLogin, useLoginState } from './LoginContext.ts';
import { SmsConsentBoxes } from './SmsConsentBoxes.tsx';
import { TextLink } from './TextLink.tsx';

/** What every way in needs first. */
export const Agreement = () => (asksForSmsConsent() ? <SmsConsentBoxes /> : <AgreementBox />);

function AgreementBox() {
  const { store } = useLogin();
  const agreed = useLoginState((state) => state.agreed);
  const agree = (checked: boolean) => {
    keepAgreement(checked);
    store.setState({ agreed: checked });
  };
  return (
    <Checkbox name="consent" checked={agreed} aria-required onChange={agree}>
      <Trans
        i18nKey="login.agreement"
        components={{
          terms: <TextLink href={appRoutes.terms} />,
          privacy: <TextLink href={appRoutes.privacy} />,
        }}
      />
    </Checkbox>
  );
}
