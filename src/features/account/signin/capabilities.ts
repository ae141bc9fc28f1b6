/*
 * Works out which ways to sign in and to register the page can offer. `capabilitiesOf` combines
 * the service's configuration with what the host supports, and the helpers after it answer
 * questions from that result alone.
 */
import type { AuthConfig, ProviderCapability } from '#features/account/session/authConfig.ts';
import type { TextKey } from '#i18n/keys.ts';
import { isEmailAddress } from './identifier.ts';

/** Sign-in methods that the host of this page supports. */
export interface SignInHost {
  wechat: boolean;
  apple: boolean;
  miniProgram: boolean;
}

/** Sign-in methods that both the service and the host support. */
export interface Capabilities {
  codeSignIn: boolean;
  passwordSignIn: boolean;
  emailRegistration: boolean;
  phoneRegistration: boolean;
  wechat: boolean;
  apple: boolean;
  miniProgram: boolean;
}

export function capabilitiesOf(config: AuthConfig, host: SignInHost): Capabilities {
  const provider = (name: string) =>
    config.provider_capabilities.find((each) => each.provider === name);
  const email = provider('email');
  const phone = provider('phone');

  // Without an email entry this is true, so password sign-in stays on, but code sign-in by email
  // still needs an entry that enables code delivery.
  const emailSignIn = email?.login_enabled ?? true;
  const emailCode = emailSignIn && email?.code_delivery_enabled === true;
  // A phone entry replaces the older flag completely: if `sms` is true but the entry has login
  // disabled, the result is false.
  const phoneCode = phone
    ? phone.login_enabled && phone.code_delivery_enabled
    : config.providers.sms;
  // Registration depends on a delivered code but not on `login_enabled`, so a provider can take
  // new accounts while its sign-in is off.
  const registersBy = (way: ProviderCapability | undefined) =>
    way !== undefined && way.registration_enabled && way.code_delivery_enabled;

  return {
    codeSignIn: phoneCode || emailCode,
    passwordSignIn: emailSignIn || phone?.login_enabled === true,
    emailRegistration: registersBy(email),
    phoneRegistration: registersBy(phone),
    wechat: host.wechat && (provider('wechat')?.login_enabled ?? config.providers.wechat),
    apple: host.apple && provider('apple')?.login_enabled === true,
    miniProgram: host.miniProgram && provider('wechat_miniprogram_phone')?.login_enabled === true,
  };
}

export const hasWayIn = (can: Capabilities): boolean =>
  can.codeSignIn || can.passwordSignIn || can.wechat || can.apple || can.miniProgram;

export const canRegister = (can: Capabilities): boolean =>
  can.emailRegistration || can.phoneRegistration;

/**
 * Whatever `isEmailAddress` rejects is judged as a phone number, even unfinished input.
 */
export const canRegisterWith = (can: Capabilities, identifier: string): boolean =>
  isEmailAddress(identifier) ? can.emailRegistration : can.phoneRegistration;

export const registrationLabel = (can: Capabilities): TextKey =>
  can.emailRegistration && can.phoneRegistration
    ? 'login.emailOrPhoneRegister'
    : 'login.createAccount';
