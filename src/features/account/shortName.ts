import { MAX_DISPLAY_NAME_LENGTH, isDisplayNameTooLong } from './user/displayName.ts';
import { t } from '#i18n/texts.ts';

/** The service cuts no names: one that is too long is refused before anything is sent. */
export function requireShortName(name = ''): void {
  if (isDisplayNameTooLong(name))
    throw new Error(t('common.userNameTooLong', { max: MAX_DISPLAY_NAME_LENGTH }));
}
