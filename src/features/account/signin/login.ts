import type { NavigateFunction } from 'react-router';
import type { ReferralAttribution } from '#features/account/session/referral.ts';
import type { ReportFailure } from '#ui/toast/useErrorToast.ts';
import type { ShowToast } from '#ui/toast/useToast.ts';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import type { Capabilities } from './capabilities.ts';
import type { LoginForms, LoginMode, LoginState, LoginStore } from './loginStore.ts';

type Countdown = [secondsLeft: number, start: (seconds: number) => void];

/** One showing of the sign-in page, as its forms and its ways in know it. */
export interface Login {
  store: LoginStore;
  can: Capabilities;
  /** Where a sign-in leads. */
  returnTo: string;
  referral: ReferralAttribution | undefined;
  /** From a WeChat sign-in of somebody new: it only lacks a phone number. */
  wechatTicket: string | undefined;
  /** Until another code may be sent: for signing in, and for a new account or password. */
  cooldowns: { signIn: Countdown; account: Countdown };
  navigate: NavigateFunction;
  showToast: ShowToast;
  reportFailure: ReportFailure;
  /** Takes away what was said last. */
  takeBackToast(): void;
  /** False once the visitor has gone to another page. */
  isShown(): boolean;
}

/** The way that is shown: a password where the service sends no codes, and a code where it takes no passwords. */
export function shownMode({ mode }: Pick<LoginState, 'mode'>, can: Capabilities): LoginMode {
  if (mode === 'sms' && !can.codeSignIn) return 'account';
  return mode === 'account' && !can.passwordSignIn && can.codeSignIn ? 'sms' : mode;
}

/** The form that the visitor fills in. */
const shownForm = ({ store, can, wechatTicket }: Login): keyof LoginForms =>
  wechatTicket ? 'newcomer' : shownMode(store.getState(), can);

export const typedIdentifier = (login: Login): string =>
  plainIdentifier(login.store.getState()[shownForm(login)].identifier);
