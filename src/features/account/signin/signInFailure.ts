import { errorMessage, showsServerMessage, toErrorInfo } from '#transport/failures/errorInfo.ts';
import { errorCode, serverMessage } from '#transport/failures/errors.ts';
import type { ApiErrorKind } from '#transport/failures/errorKinds.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import type { ServerFieldError } from '#ui/form/Form.tsx';

type OwnTexts = Partial<Record<ApiErrorKind, TextKey>>;

/** The service did not accept what a way in brought. */
export const refusedAs = (text: TextKey): OwnTexts => ({ unauthenticated: text, invalid: text });

/** What the visitor typed was sound but for the code, which a form checks last. */
export const refusedCode = refusedAs('login.codeWrong');

export const refusedByWechat = refusedAs('login.wechatAuthorizationFailed');

/** Who is about to sign in has no session that could expire, and nothing that changed elsewhere. */
const ownTexts: OwnTexts = {
  ...refusedAs('login.detailsWrong'),
  notFound: 'passwordLogin.unregistered',
  conflict: 'login.accountExists',
  alreadyExists: 'login.accountExists',
};

/** The fields whose values these texts are about, by name. */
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

export const refusalBy = (text: TextKey, reason = t(text)): ServerFieldError => ({
  name: fieldsOfTexts[text],
  reason,
});

const inviteTexts: Record<string, TextKey> = {
  AUTH_INVITE_CODE_REQUIRED: 'login.inviteRequired',
  AUTH_INVITE_CODE_INVALID: 'login.inviteInvalid',
};

export const isInviteFailure = (failure: unknown): boolean =>
  Object.hasOwn(inviteTexts, errorCode(failure));

/** Why somebody could not sign in, for them to read. A way in that knows better says it in its own texts. */
export function signInRefusal(failure: unknown, better: OwnTexts = {}): ServerFieldError {
  const ofInvite = inviteTexts[errorCode(failure)];
  if (ofInvite) return refusalBy(ofInvite);
  const { kind } = toErrorInfo(failure);
  const own = kind && { ...ownTexts, ...better }[kind];
  if (!own) return { reason: errorMessage(failure) };
  return refusalBy(
    own,
    showsServerMessage(serverMessage(failure)) ? errorMessage(failure) : t(own),
  );
}

export const signInFailureText = (failure: unknown, better?: OwnTexts): string =>
  signInRefusal(failure, better).reason;
