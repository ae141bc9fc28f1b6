import { signInApi } from '#features/account/api.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { userRecord } from '#transport/session/userStorage.ts';

export type ContactMode = 'email' | 'phone';

/** Sends a code that proves the contact. Returns which sending is meant; empty for a number. */
export async function sendBindingCode(mode: ContactMode, contact: string): Promise<string> {
  if (mode === 'email') return (await signInApi.sendEmailCode(contact, 'bind')).verification_id;
  await signInApi.sendSMSCode(contact);
  return '';
}

/** Of the code that was sent to an address. A phone may load the page anew while its user reads the code elsewhere. */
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

/** Makes the contact a way to sign in to the account. */
export const bindContact = (
  mode: ContactMode,
  { contact, code, password, verificationId }: Binding,
): Promise<void> =>
  mode === 'email'
    ? useAuthStore.getState().bindEmail({ email: contact, code, password, verificationId })
    : useAuthStore.getState().bindPhone({ phone: contact, code });
