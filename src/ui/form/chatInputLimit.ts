import { graphemesOf } from '#base/graphemes.ts';
import { t } from '#i18n/texts.ts';

/** In characters as a reader counts them. */
export const CHAT_INPUT_LIMIT = 3000;

export const countGraphemes = (text: string): number => graphemesOf(text).length;

export const isChatInputTooLong = (text: string): boolean =>
  countGraphemes(text) > CHAT_INPUT_LIMIT;

/** What whoever has written too much is told. */
export const chatInputTooLong = (): string =>
  t('chatInputLimit.tooLong', { limit: CHAT_INPUT_LIMIT });
