import type { TextKey } from '#i18n/keys.ts';
import type { SaveOutcome } from './autosave.ts';

/** Messages for texts that can never be saved as they are. The message for a conflict comes from the editor. */
export const unsavedReasons: Partial<Record<SaveOutcome, TextKey>> = {
  forbidden: 'errors.api.forbidden',
  gone: 'errors.api.notFound',
};
