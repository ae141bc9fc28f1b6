import { graphemesOf } from '#base/graphemes.ts';
import { t } from '#i18n/texts.ts';

/** Maximum length of a message, in graphemes. */
export const CHAT_INPUT_LIMIT = 3000;

export const countGraphemes = (text: string): number => graphemesOf(text).length;

export const isChatInputTooLong = (text: string): boolean =>
  countGraphemes(text) > CHAT_INPUT_LIMIT;

/** Returns the error message for a text that is too long. */
export const chatInputTooLong = (): string =>
  t('chatInputLimit.tooLong', { limit: CHAT_INPUT_LIMIT });
