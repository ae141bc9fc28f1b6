import type { TextKey } from '#i18n/keys.ts';
import { toErrorInfo } from '#transport/failures/errorInfo.ts';
import {
  errorCode,
  errorCommonCode,
  isNotFoundError,
  isQuotaError,
} from '#transport/failures/errors.ts';

/** Returns the message for an error of a request for projects. */
export function projectErrorKey(
  failure: unknown,
  fallback: TextKey = 'projects.errors.generic',
): TextKey {
  const code = errorCode(failure);
  if (
    code === 'PROJECT_PERMISSION_DENIED' ||
    errorCommonCode(failure) === 'COMMON_ERROR_CODE_PERMISSION_DENIED'
  )
    return 'projects.errors.permission';
  if (code === 'PROJECT_NOT_FOUND') return 'projects.errors.notFound';
  if (isInvitationInvalid(failure)) return 'projects.join.invalid';
  return isQuotaError(failure) ? 'projects.join.full' : fallback;
}

/** Whether an invitation was revoked, has expired or was never created. */
export const isInvitationInvalid = (failure: unknown): boolean =>
  errorCode(failure) === 'PROJECT_INVITATION_INVALID';

/** Whether the project was deleted, or the user is no longer a member. */
export const isProjectGone = (failure: unknown): boolean =>
  errorCode(failure) === 'PROJECT_NOT_FOUND' || isNotFoundError(failure);

/** Whether another project already has the name. */
export const isProjectConflict = (failure: unknown): boolean =>
  ['conflict', 'alreadyExists'].includes(toErrorInfo(failure).kind ?? '');

const localFailures = [
  'path_outside',
  'not_found',
  'project_not_bound',
  'too_large',
  'unsupported_format',
  'permission_denied',
] as const;

/** Returns the message for an error in a project's folder on this computer. */
export const localToolFailureKey = (code: string): TextKey =>
  `projects.files.failures.${localFailures.find((knownCode) => knownCode === code) ?? 'other'}`;
