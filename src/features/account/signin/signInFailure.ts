import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { errorMessage, showsServerMessage, toErrorInfo } from '#transport/failures/errorInfo.ts';
import type { ApiErrorKind } from '#transport/failures/errorKinds.ts';
import { errorCode, serverMessage } from '#transport/failures/errors.ts';
import type { ServerFieldError } from '#ui/form/Form.tsx';

type ErrorTexts = Partial<Record<ApiErrorKind, TextKey>>;

/** Returns the same error text for all responses in which the service refuses the user's data. */
export const refusalTexts = (text: TextKey): ErrorTexts => ({
  unauthenticated: text,
  invalid: text,
});

/** Error texts for forms in which only the code can be wrong. */
export const codeRefusalTexts = refusalTexts('login.codeWrong');

export const wechatRefusalTexts = refusalTexts('login.wechatAuthorizationFailed');

/** Error texts for the sign-in page. The general texts don't fit here, because they mention an expired session. */
const signInTexts: ErrorTexts = {
  ...refusalTexts('login.detailsWrong'),
  notFound: 'passwordLogin.unregistered',
  conflict: 'login.accountExists',
  alreadyExists: 'login.accountExists',
};

/** Names of the form fields to which the error texts refer. */
const fieldsOfTexts: Partial<Record<TextKey, string>> = {
  'login.agreementRequired': 'consent',
  'smsConsent.confirmationRequired': 'consent',
  'smsConsent.otpRequired': 'otp-consent',
  'login.identifierRequired': 'username',
  'login.identifierWrong': 'username',
  'login.accountExists': 'username',
  'login.registrationMethodUnavailable': 'username',
  'login.detailsWrong': 'password',
  'login.codeWrong': 'code',
  'login.inviteRequired': 'invite-code',
  'login.inviteInvalid': 'invite-code',
  'common.userNameTooLong': 'nickname',
  'settings.boundElsewhere': 'contact',
};

/** Returns the error with the form field to which its text refers. */
export const fieldError = (text: TextKey, reason = t(text)): ServerFieldError => ({
  name: fieldsOfTexts[text],
  reason,
});

const inviteTexts: Record<string, TextKey> = {
  AUTH_INVITE_CODE_REQUIRED: 'login.inviteRequired',
  AUTH_INVITE_CODE_INVALID: 'login.inviteInvalid',
};

export const isInviteFailure = (failure: unknown): boolean =>
  Object.hasOwn(inviteTexts, errorCode(failure));

/** Returns the error to show after a failed sign-in. `methodTexts` holds more precise texts for the sign-in method. */
export function signInError(failure: unknown, methodTexts: ErrorTexts = {}): ServerFieldError {
  const inviteText = inviteTexts[errorCode(failure)];
  if (inviteText) return fieldError(inviteText);
  const { kind } = toErrorInfo(failure);
  const text = kind && { ...signInTexts, ...methodTexts }[kind];
  if (!text) return { reason: errorMessage(failure) };
  return fieldError(
    text,
    showsServerMessage(serverMessage(failure)) ? errorMessage(failure) : t(text),
  );
}

export const signInFailureText = (failure: unknown, methodTexts?: ErrorTexts): string =>
  signInError(failure, methodTexts).reason;
