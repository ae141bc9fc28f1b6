import { storedText } from '#base/stored.ts';
import type { TextKey } from '#i18n/keys.ts';
import { currentLanguage } from '#i18n/languages.ts';
import { isEmailAddress } from './identifier.ts';

const agreement = storedText('vorlane.login_agreement');
const agreedText = 'terms-and-privacy-v1';

export const isAgreementKept = (): boolean => agreement.read() === agreedText;

export function keepAgreement(agreed: boolean): void {
  if (agreed) agreement.write(agreedText);
  else agreement.remove();
}

/** Consent to text messages, valid for a single email address or phone number. */
export interface SmsConsent {
  identifier: string;
  confirmation: boolean;
  otp: boolean;
}

/**
 * Whether the user must consent to text messages. This is required in the United States, for which the English
 * interface is made.
 */
export const asksForSmsConsent = (): boolean => currentLanguage() === 'en';

/** Returns the consent if it was given for this email address or phone number, else an empty consent. */
export const consentFor = (consent: SmsConsent, identifier: string): SmsConsent =>
  consent.identifier === identifier ? consent : { identifier, confirmation: false, otp: false };

/** Returns the key of the error text if consent for this email address or phone number is missing. */
export function missingConsent(consent: SmsConsent, identifier: string): TextKey | undefined {
  if (!asksForSmsConsent() || isEmailAddress(identifier)) return undefined;
  const { confirmation, otp } = consentFor(consent, identifier);
  if (!confirmation) return 'smsConsent.confirmationRequired';
  return otp ? undefined : 'smsConsent.otpRequired';
}
