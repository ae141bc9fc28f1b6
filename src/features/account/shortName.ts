import { t } from '#i18n/texts.ts';
import { MAX_DISPLAY_NAME_LENGTH, isDisplayNameTooLong } from './user/displayName.ts';

/** Throws if the name is too long, so that no request is sent. */
export function requireShortName(name = ''): void {
  if (isDisplayNameTooLong(name))
    throw new Error(t('common.userNameTooLong', { max: MAX_DISPLAY_NAME_LENGTH }));
}
