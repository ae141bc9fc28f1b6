import { storedText } from '#base/stored.ts';
import { currentLanguage } from '#i18n/languages.ts';
import type { TextKey } from '#i18n/keys.ts';
import { isEmailAddress } from './identifier.ts';

const agreement = storedText('vorlane.login_agreement');
const agreedText = 'terms-and-privacy-v1';

export const isAgreementKept = (): boolean => agreement.read() === agreedText;

export function keepAgreement(agreed: boolean): void {
  if (agreed) agreement.write(agreedText);
  else agreement.remove();
}

/** What a visitor from the United States agrees to, for one address or number only. */
export interface SmsConsent {
  identifier: string;
  confirmation: boolean;
  otp: boolean;
}

/** The English interface serves the United States, whose carriers ask for consent to each text message. */
export const asksForSmsConsent = (): boolean => currentLanguage() === 'en';

/** What was agreed to for this address or number. */
export const consentFor = (consent: SmsConsent, identifier: string): SmsConsent =>
  consent.identifier === identifier ? consent : { identifier, confirmation: false, otp: false };

/** Why no code may be sent to this address or number yet. */
export function missingConsent(consent: SmsConsent, identifier: string): TextKey | undefined {
  if (!asksForSmsConsent() || isEmailAddress(identifier)) return undefined;
  const { confirmation, otp } = consentFor(consent, identifier);
  if (!confirmation) return 'smsConsent.confirmationRequired';
  return otp ? undefined : 'smsConsent.otpRequired';
}
