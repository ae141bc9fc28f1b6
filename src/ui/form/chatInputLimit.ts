import { t } from '#i18n/texts.ts';

/** In characters as a reader counts them: an emoji is one, whatever it is made of. */
export const CHAT_INPUT_LIMIT = 3000;

const segmenter = new Intl.Segmenter();

export const countGraphemes = (text: string): number => [...segmenter.segment(text)].length;

export const isChatInputTooLong = (text: string): boolean =>
  countGraphemes(text) > CHAT_INPUT_LIMIT;

/** What whoever has written too much is told. */
export const chatInputTooLong = (): string =>
  t('chatInputLimit.tooLong', { limit: CHAT_INPUT_LIMIT });
