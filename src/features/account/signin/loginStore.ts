import { createStore, type StoreApi } from 'zustand';
import type { Loading } from '#base/loading.ts';
import type { AuthConfig } from '#features/account/session/authConfig.ts';
import type { ReferralAttribution } from '#features/account/session/referral.ts';
import type { ServerFieldError } from '#ui/form/Form.tsx';
import { isAgreementKept, type SmsConsent } from './consent.ts';

/** Email address or phone number, with the code that was sent there. */
interface ContactForm {
  identifier: string;
  code: string;
  /** Identifies the code that was sent by email. Empty for a phone number. */
  verificationId: string;
}

export interface LoginForms {
  sms: ContactForm;
  account: { identifier: string; password: string };
  register: ContactForm & { username: string; password: string; inviteCode: string };
  reset: ContactForm & { password: string };
  /** Phone number that completes a WeChat sign-in, and the invite code for all sign-in methods except registration. */
  newcomer: ContactForm & { inviteCode: string };
}

export type LoginMode = 'sms' | 'account' | 'register' | 'reset';

/** State of the sign-in page. `loading` and `error` refer to the configuration. */
export interface LoginState extends LoginForms, Loading {
  mode: LoginMode;
  config?: AuthConfig;
  sendingCode: boolean;
  /** Sign-in method that is running. Only one sign-in can run at a time. */
  runningMethod?: 'form' | 'wechat' | 'apple' | 'miniProgram';
  /** Number of attempts that have started so far. */
  attemptCount: number;
  /** Set between a successful sign-in and the opening of the next page. */
  entering: boolean;
  /** Last error, with the field to which it refers. */
  refused?: ServerFieldError;
  /** Set when the service has refused an attempt because the invite code was missing or wrong. */
  inviteDemanded: boolean;
  /** Set when the user has signed in with Apple, but the new account needs an invite code. */
  appleNeedsInvite: boolean;
  /**
   * Ticket for creating an account with an Apple ID. Until `expiresAt`, the user can try again without signing in with
   * Apple.
   */
  appleTicket?: { value: string; expiresAt: number };
  /** Set when a user of the mini program has chosen to see the other sign-in methods. */
  showsOtherMethods: boolean;
  agreed: boolean;
  smsConsent: SmsConsent;
}

export type LoginStore = StoreApi<LoginState>;

const emptyContact: ContactForm = { identifier: '', code: '', verificationId: '' };

/** Creates the store for one visit to the sign-in page. `method` comes from the address and selects the first form. */
export const createLoginStore = (method?: string | null): LoginStore =>
  createStore<LoginState>()(() => ({
    mode: method === 'register' ? 'register' : 'sms',
    sms: emptyContact,
    account: { identifier: '', password: '' },
    register: { ...emptyContact, username: '', password: '', inviteCode: '' },
    reset: { ...emptyContact, password: '' },
    newcomer: { ...emptyContact, inviteCode: '' },
    loading: true,
    sendingCode: false,
    attemptCount: 0,
    entering: false,
    inviteDemanded: false,
    appleNeedsInvite: false,
    showsOtherMethods: method === 'other',
    agreed: isAgreementKept(),
    smsConsent: { identifier: '', confirmation: false, otp: false },
  }));

export const changeForm = <Name extends keyof LoginForms>(
  store: LoginStore,
  name: Name,
  changes: Partial<LoginForms[Name]>,
): void =>
  store.setState((state) => ({ [name]: { ...state[name], ...changes }, refused: undefined }));

/** Stores a changed email address or phone number, and clears the code that was sent to the previous one. */
export function changeIdentifier(store: LoginStore, form: LoginMode, identifier: string): void {
  const withoutCode = form === 'account' ? {} : { code: '', verificationId: '' };
  changeForm(store, form, { identifier, ...withoutCode });
}

/** Fills in the invite code of the referral and shows the registration form, except during a WeChat sign-in. */
export function startWithReferral(
  store: LoginStore,
  referral: ReferralAttribution | undefined,
  wechatTicket: string | undefined,
): void {
  const inviteCode = referral?.referral_code ?? '';
  changeForm(store, 'newcomer', { inviteCode });
  changeForm(store, 'register', { inviteCode });
  store.setState({
    inviteDemanded: false,
    ...(referral && !wechatTicket && { mode: 'register' }),
  });
}
