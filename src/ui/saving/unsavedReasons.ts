import type { TextKey } from '#i18n/keys.ts';
import type { SaveOutcome } from './autosave.ts';

/** Why a text can never be saved as it is. Whoever else has written there is named by the editor. */
export const unsavedReasons: Partial<Record<SaveOutcome, TextKey>> = {
  forbidden: 'errors.api.forbidden',
  gone: 'errors.api.notFound',
};
