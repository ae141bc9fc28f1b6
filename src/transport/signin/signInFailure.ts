import {
  errorCode,
  errorMessage,
  serverMessage,
  showsServerMessage,
  toErrorInfo,
} from '#transport/http/errors.ts';
import type { ApiErrorKind } from '#transport/http/errorKinds.ts';
import type { TextKey } from '#ui/i18n/keys.ts';
import { t } from '#ui/i18n/texts.ts';

/** Who is about to sign in has no session that could expire, and nothing that changed elsewhere. */
const ownTexts: Partial<Record<ApiErrorKind, TextKey>> = {
  unauthenticated: 'login.detailsWrong',
  invalid: 'login.detailsWrong',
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

/** Why somebody could not sign in, for them to read. */
export function signInFailureText(failure: unknown): string {
  const ofInvite = inviteTexts[errorCode(failure)];
  if (ofInvite) return t(ofInvite);
  const { kind } = toErrorInfo(failure);
  const own = kind && ownTexts[kind];
  return own && !showsServerMessage(serverMessage(failure)) ? t(own) : errorMessage(failure);
}
