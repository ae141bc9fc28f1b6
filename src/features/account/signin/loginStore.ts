import { createStore, type StoreApi } from 'zustand';
import type { Loading } from '#base/loading.ts';
import type { AuthConfig } from '#features/account/session/authConfig.ts';
import type { ReferralAttribution } from '#features/account/session/referral.ts';
import type { ServerFieldError } from '#ui/form/Form.tsx';
import { isAgreementKept, type SmsConsent } from './consent.ts';

/** An address or number, and the code that proves that it is the visitor's. */
interface ContactForm {
  identifier: string;
  code: string;
  /** Which sending of the code is meant; only for an address. */
  verificationId: string;
}

export interface LoginForms {
  sms: ContactForm;
  account: { identifier: string; password: string };
  register: ContactForm & { username: string; password: string; inviteCode: string };
  reset: ContactForm & { password: string };
  /** The number that completes a WeChat sign-in, and the invite code of every way but registration. */
  newcomer: ContactForm & { inviteCode: string };
}

export type LoginMode = 'sms' | 'account' | 'register' | 'reset';

/** `loading` and `error` tell of the configuration. */
export interface LoginState extends LoginForms, Loading {
  mode: LoginMode;
  config?: AuthConfig;
  sendingCode: boolean;
  /** The way in that is being tried; there is only one at a time. */
  attempt?: 'form' | 'wechat' | 'apple' | 'miniProgram';
  /** How many have begun. */
  attempts: number;
  /** Signed in, and about to leave the page. */
  entering: boolean;
  /** What the visitor was last told of a value. */
  refused?: ServerFieldError;
  /** The service refused an attempt for want of a valid invite code. */
  inviteDemanded: boolean;
  /** Apple knows the visitor, but the new account needs an invite code. */
  appleNeedsInvite: boolean;
  /** Good for further tries without asking Apple again, until a time in milliseconds. */
  appleTicket?: { value: string; expiresAt: number };
  /** The mini program's own way in has stepped back behind the usual ones. */
  beyondMiniProgram: boolean;
  agreed: boolean;
  smsConsent: SmsConsent;
}

export type LoginStore = StoreApi<LoginState>;

const emptyContact: ContactForm = { identifier: '', code: '', verificationId: '' };

/**
 * Everything that was typed and chosen on one showing of the page. A sign-in that fails must not clear it. The address
 * may name the `method` to begin with.
 */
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
    attempts: 0,
    entering: false,
    inviteDemanded: false,
    appleNeedsInvite: false,
    beyondMiniProgram: method === 'other',
    agreed: isAgreementKept(),
    smsConsent: { identifier: '', confirmation: false, otp: false },
  }));

export const changeForm = <Name extends keyof LoginForms>(
  store: LoginStore,
  name: Name,
  changes: Partial<LoginForms[Name]>,
): void =>
  store.setState((state) => ({ [name]: { ...state[name], ...changes }, refused: undefined }));

/** A code sent to another address or number is worth nothing. */
export function changeIdentifier(store: LoginStore, form: LoginMode, identifier: string): void {
  const withoutCode = form === 'account' ? {} : { code: '', verificationId: '' };
  changeForm(store, form, { identifier, ...withoutCode });
}

/** Begins with who brought the visitor here, if anybody did. Somebody new is led to registration, unless WeChat did that. */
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
