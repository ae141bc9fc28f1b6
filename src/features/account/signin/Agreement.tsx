/*
 * Renders the consent checkboxes of the sign-in form and writes the answers to the login store.
 * `asksForSmsConsent` chooses between two boxes for text messages, tied to the typed identifier,
 * and a single box for the terms and the privacy policy, whose answer also goes to
 * `keepAgreement`.
 */
import { Trans } from '#i18n/Trans.tsx';
import { publicPageUrl } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { asksForSmsConsent, consentFor, keepAgreement, type SmsConsent } from './consent.ts';
import { typedIdentifier } from './login.ts';
import { useLogin, useLoginState } from './LoginContext.ts';
import { TextLink } from './TextLink.tsx';

const contact = import.meta.env.VITE_CONTACT_EMAIL;

/**
 * Shows the consent to text messages. The consent is valid for one phone number, so a change of the number clears the
 * checkboxes.
 */
function SmsConsentBoxes() {
  const login = useLogin();
  // Selecting the whole state renders the boxes again after any change of it, not just of
  // `smsConsent`. This matters because `typedIdentifier` gets `login` and not a subscribed value.
  const { smsConsent } = useLoginState((state) => state);
  const consent = consentFor(smsConsent, typedIdentifier(login));
  // Builds on `consent`, not on the stored `smsConsent`. Otherwise, ticking one box after a change
  // of the number would bring back the other box's tick from the previous number.
  const change = (changes: Partial<SmsConsent>) =>
    login.store.setState({ smsConsent: { ...consent, ...changes } });
  const privacy = <TextLink href={publicPageUrl(appRoutes.privacy)} />;
  const terms = <TextLink href={publicPageUrl(appRoutes.terms)} />;
  return (
    <div className="grid gap-3 text-xs">
      <Checkbox
        name="consent"
        checked={consent.confirmation}
        aria-required
        onChange={(confirmation) => change({ confirmation })}
      >
        <Trans i18nKey="smsConsent.confirmation" components={{ privacy, terms }} />
      </Checkbox>
      <Checkbox name="otp-consent" checked={consent.otp} onChange={(otp) => change({ otp })}>
        <Trans
          i18nKey="smsConsent.otp"
          values={{ email: contact }}
          components={{ email: <TextLink href={`mailto:${contact}`} /> }}
        />
      </Checkbox>
    </div>
  );
}

/** Renders the consent that every sign-in method requires. */
export const Agreement = () => (asksForSmsConsent() ? <SmsConsentBoxes /> : <AgreementBox />);

function AgreementBox() {
  const { store } = useLogin();
  const agreed = useLoginState((state) => state.agreed);
  // Runs for both directions, so clearing the box passes `false` to `keepAgreement` as well.
  const agree = (checked: boolean) => {
    keepAgreement(checked);
    store.setState({ agreed: checked });
  };
  return (
    <Checkbox name="consent" checked={agreed} aria-required onChange={agree}>
      <Trans
        i18nKey="login.agreement"
        components={{
          terms: <TextLink href={publicPageUrl(appRoutes.terms)} />,
          privacy: <TextLink href={publicPageUrl(appRoutes.privacy)} />,
        }}
      />
    </Checkbox>
  );
}
