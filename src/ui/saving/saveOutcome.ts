import type { TextKey } from '#i18n/keys.ts';
import { isForbiddenError, isNotFoundError } from '#transport/failures/errors.ts';

/**
 * How a save has ended. `refused` means that the value was saved except for a part that the service never accepts. Only
 * after an `error` can another attempt succeed.
 */
export type SaveOutcome = 'saved' | 'refused' | 'conflict' | 'forbidden' | 'gone' | 'error';

export function outcomeOf(failure: unknown): SaveOutcome {
  if (isForbiddenError(failure)) return 'forbidden';
  return isNotFoundError(failure) ? 'gone' : 'error';
}

/** Messages for texts that can never be saved as they are. The message for a conflict comes from the editor. */
export const unsavedReasons: Partial<Record<SaveOutcome, TextKey>> = {
  forbidden: 'errors.api.forbidden',
  gone: 'errors.api.notFound',
};
