import type { TextKey } from '#i18n/keys.ts';
import type { ServerFieldError } from '#ui/form/Form.tsx';
import { refusalTexts, signInError } from '../signInFailure.ts';

/** Returns the error to show if a sign-in method can't be bound to the account. */
export const bindingRefusal = (
  failure: unknown,
  refused: TextKey,
  taken: TextKey = 'settings.boundElsewhere',
): ServerFieldError =>
  signInError(failure, { ...refusalTexts(refused), conflict: taken, alreadyExists: taken });

export const bindingFailureText = (...failure: Parameters<typeof bindingRefusal>): string =>
  bindingRefusal(...failure).reason;
