import { errorMessage, showsServerMessage, toErrorInfo } from '#transport/failures/errorInfo.ts';
import { errorCode, serverMessage } from '#transport/failures/errors.ts';
import type { ApiErrorKind } from '#transport/failures/errorKinds.ts';
import type { TextKey } from '#texts/keys.ts';
import { t } from '#texts/texts.ts';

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

const inviteTexts: Record<string, TextKey> = {
  AUTH_INVITE_CODE_REQUIRED: 'login.inviteRequired',
  AUTH_INVITE_CODE_INVALID: 'login.inviteInvalid',
};

export const isInviteFailure = (failure: unknown): boolean =>
  Object.hasOwn(inviteTexts, errorCode(failure));

/** Why somebody could not sign in, for them to read. A way in that knows better says it in its own texts. */
export function signInFailureText(failure: unknown, better: OwnTexts = {}): string {
  const ofInvite = inviteTexts[errorCode(failure)];
  if (ofInvite) return t(ofInvite);
  const { kind } = toErrorInfo(failure);
  const own = kind && { ...ownTexts, ...better }[kind];
  return own && !showsServerMessage(serverMessage(failure)) ? t(own) : errorMessage(failure);
}
