import { currentLanguage } from './languages.ts';

/** "Mia, Ben", or "米娅、本" where the interface language writes it so. */
export const formatList = (words: readonly string[]): string =>
  words.join(['zh', 'ja'].includes(currentLanguage()) ? '、' : ', ');
