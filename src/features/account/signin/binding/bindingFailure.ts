import type { TextKey } from '#i18n/keys.ts';
import type { ServerFieldError } from '#ui/form/Form.tsx';
import { refusedAs, signInRefusal } from '../signInFailure.ts';

/** Why a way to sign in could not be added to the account, for the user to read. */
export const bindingRefusal = (failure: unknown, refused: TextKey): ServerFieldError =>
  signInRefusal(failure, {
    ...refusedAs(refused),
    conflict: 'settings.boundElsewhere',
    alreadyExists: 'settings.boundElsewhere',
  });

export const bindingFailureText = (failure: unknown, refused: TextKey): string =>
  bindingRefusal(failure, refused).reason;
