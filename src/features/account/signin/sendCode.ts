/*
 * Requests a code for one of four forms and remembers what the form needs to use it. Checks run
 * first and end in a refusal or in nothing. After that, `sendingCode` blocks a second request
 * until the first settles, and a successful request starts the countdown.
 */
import { signInApi } from '#features/account/api.ts';
import { t } from '#i18n/texts.ts';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import { canRegisterWith } from './capabilities.ts';
import { missingConsent } from './consent.ts';
import { isEmailAddress } from './identifier.ts';
import type { Login } from './login.ts';
import { changeForm } from './loginStore.ts';
import { sentCode } from './sentCode.ts';
import { fieldError } from './signInFailure.ts';
import { showRefusal, reportSignInFailure } from './trySignIn.ts';

/** For each form with a code, the purpose that is sent to the service. */
const scenes = {
  sms: 'login',
  newcomer: 'login',
  register: 'register',
  reset: 'reset_password',
} as const;

export type FormWithCode = keyof typeof scenes;

/**
 * Forms share countdowns in pairs. A code sent from `sms` also blocks `newcomer`, but not
 * `register` or `reset`.
 */
export const cooldownOf = ({ cooldowns }: Login, form: FormWithCode) =>
  form === 'sms' || form === 'newcomer' ? cooldowns.signIn : cooldowns.account;

/** Sends a code to the email address or phone number in the form. */
export async function sendCode(login: Login, form: FormWithCode): Promise<void> {
  const { store, can, showToast } = login;
  // The raw text is kept beside the plain identifier, to detect edits made while the request runs.
  const typed = store.getState()[form].identifier;
  const identifier = plainIdentifier(typed);
  const [secondsLeft, startCooldown] = cooldownOf(login, form);

  if (!identifier) return showRefusal(login, fieldError('login.identifierRequired'));
  // Returns without a message while a request runs or the countdown has seconds left.
  if (store.getState().sendingCode || secondsLeft > 0) return undefined;
  const missing = missingConsent(store.getState().smsConsent, identifier);
  if (missing) return showRefusal(login, fieldError(missing));
  if (form === 'register' && !canRegisterWith(can, identifier))
    return showRefusal(login, fieldError('login.registrationMethodUnavailable'));

  login.dismissToast();
  store.setState({ sendingCode: true });
  try {
    // The SMS request takes no purpose. Its answer gets a `verification_id` here so that both
    // branches have the same shape below.
    const sent = isEmailAddress(identifier)
      ? await signInApi.sendEmailCode(identifier, scenes[form])
      : { ...(await signInApi.sendSMSCode(identifier)), verification_id: '' };
    // If the user has edited the field meanwhile, the id belongs to the old identifier, so neither
    // the form nor the stored record takes it. The toast and the countdown still follow, because a
    // code was sent.
    if (store.getState()[form].identifier === typed) {
      const verificationId = sent.verification_id;
      changeForm(store, form, { verificationId });
      sentCode.write({ form, identifier, verificationId, sentAt: Date.now() });
    }
    showToast(t('login.codeSent'), 'success');
    // A cooldown that is missing or 0 becomes 60 seconds.
    startCooldown(sent.cooldown_seconds || 60);
  } catch (failure) {
    reportSignInFailure(login, failure, { invalid: 'login.identifierWrong' });
  } finally {
    store.setState({ sendingCode: false });
  }
  return undefined;
}
