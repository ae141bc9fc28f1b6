import type { TextKey } from '#texts/keys.ts';
import { refusedAs, signInFailureText } from '../signInFailure.ts';

/** Why a way to sign in could not be added to the account, for the user to read. */
export const bindingFailureText = (failure: unknown, refused: TextKey): string =>
  signInFailureText(failure, {
    ...refusedAs(refused),
    conflict: 'settings.boundElsewhere',
    alreadyExists: 'settings.boundElsewhere',
  });
