import type { NavigateFunction } from 'react-router';
import type { ReferralAttribution } from '#features/account/session/referral.ts';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import type { ReportFailure } from '#ui/toast/useErrorToast.ts';
import type { ShowToast } from '#ui/toast/useToast.ts';
import type { Capabilities } from './capabilities.ts';
import type { LoginForms, LoginMode, LoginState, LoginStore } from './loginStore.ts';

type Countdown = [secondsLeft: number, start: (seconds: number) => void];

/** Context of the sign-in page, shared by its forms and sign-in methods. */
export interface Login {
  store: LoginStore;
  can: Capabilities;
  /** Path to open after the sign-in. */
  returnTo: string;
  referral: ReferralAttribution | undefined;
  /** Ticket from the WeChat sign-in of a new user. The account is created with this ticket and a phone number. */
  wechatTicket: string | undefined;
  /** Countdowns until another code can be sent: one for signing in, and one for registration and password resets. */
  cooldowns: { signIn: Countdown; account: Countdown };
  navigate: NavigateFunction;
  showToast: ShowToast;
  reportFailure: ReportFailure;
  /** Removes the last toast of this page. */
  dismissToast(): void;
  /** Whether the user is still on this page. */
  isShown(): boolean;
}

/**
 * Returns the mode to show: the password form if the service sends no codes, and the code form if the service accepts
 * no passwords.
 */
export function shownMode({ mode }: Pick<LoginState, 'mode'>, can: Capabilities): LoginMode {
  if (mode === 'sms' && !can.codeSignIn) return 'account';
  return mode === 'account' && !can.passwordSignIn && can.codeSignIn ? 'sms' : mode;
}

/** Returns the name of the form that the user currently fills in. */
const shownForm = ({ store, can, wechatTicket }: Login): keyof LoginForms =>
  wechatTicket ? 'newcomer' : shownMode(store.getState(), can);

export const typedIdentifier = (login: Login): string =>
  plainIdentifier(login.store.getState()[shownForm(login)].identifier);
