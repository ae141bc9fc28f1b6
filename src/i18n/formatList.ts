import { currentLanguage } from './languages.ts';

/** For example "Mia, Ben", or "米娅、本" in Chinese. */
export const formatList = (words: readonly string[]): string =>
  words.join(['zh', 'ja'].includes(currentLanguage()) ? '、' : ', ');
