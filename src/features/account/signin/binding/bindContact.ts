import { signInApi } from '#features/account/api.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { userRecord } from '#transport/session/userStorage.ts';

export type ContactMode = 'email' | 'phone';

/**
 * Sends a code to the email address or phone number. Returns the verification id for an email address, and an empty
 * string for a phone number.
 */
export async function sendBindingCode(mode: ContactMode, contact: string): Promise<string> {
  if (mode === 'email') return (await signInApi.sendEmailCode(contact, 'bind')).verification_id;
  await signInApi.sendSMSCode(contact);
  return '';
}

/**
 * Returns the stored verification id of the last code that was sent by email. The id is stored because phones may
 * reload the page while the user reads the code in another app.
 */
export const sentVerification = () =>
  userRecord('bindingCode', (stored): { contact: string; id: string } => ({
    contact: '',
    id: '',
    ...Object(stored),
  }));

interface Binding {
  contact: string;
  code: string;
  password: string;
  verificationId: string;
}

/** Binds the email address or phone number to the account, so that the user can sign in with it. */
export const bindContact = (
  mode: ContactMode,
  { contact, code, password, verificationId }: Binding,
): Promise<void> =>
  mode === 'email'
    ? useAuthStore.getState().bindEmail({ email: contact, code, password, verificationId })
    : useAuthStore.getState().bindPhone({ phone: contact, code });
